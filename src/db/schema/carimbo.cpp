/*
 * Returns as text the stamp that the macro `TORVIC_SCHEMA` carries.
 */
#include "db/schema/carimbo.h"

#include "torvic_schema.h"

namespace torvic {

QString EstruturaDeclarada() {
    return TORVIC_SCHEMA;
}

}  // namespace torvic
