find_package(Qt6 6.4 REQUIRED COMPONENTS Widgets PrintSupport Network SerialPort)
find_package(PkgConfig REQUIRED)
pkg_check_modules(LIBS REQUIRED IMPORTED_TARGET xcb libmariadb libcurl libcrypto libzip libsodium xlsxwriter)
find_library(QRCODEGEN qrcodegencpp REQUIRED)
if(TORVIC_TESTS)
  find_package(Qt6 6.4 REQUIRED COMPONENTS Test)
  find_package(GTest REQUIRED)
endif()
if(TORVIC_BENCHMARKS)
  find_package(benchmark REQUIRED)
endif()

# Everything above base/ and boleto/ compiles with the same flags, which the precompiled header requires.
add_library(torvic_dependencies INTERFACE)
target_link_libraries(torvic_dependencies INTERFACE Qt6::Widgets Qt6::PrintSupport Qt6::Network
                                                    Qt6::SerialPort PkgConfig::LIBS ${QRCODEGEN})

set(TORVIC_PRECOMPILED <algorithm> <array> <chrono> <functional> <map> <memory> <optional> <ranges> <set> <span>
                       <string> <variant> <vector> <QtCore/QtCore> <QtGui/QtGui> <QtWidgets/QtWidgets>)
file(CONFIGURE OUTPUT empty.cpp CONTENT "")
add_library(torvic_pch OBJECT ${PROJECT_BINARY_DIR}/empty.cpp)
target_link_libraries(torvic_pch PRIVATE torvic_dependencies)
target_precompile_headers(torvic_pch PRIVATE ${TORVIC_PRECOMPILED})
