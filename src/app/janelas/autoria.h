#pragma once

namespace torvic {

/// The about panel.
void MostraAutoria();

/// Shows one of the messages of the table `biblia`, drawn at random.
void DefineProverbios();

}  // namespace torvic
