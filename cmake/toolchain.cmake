# What every build needs. The compiler, the linker and warnings as errors are chosen in CMakePresets.json.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)

# -fPIC everywhere, so that libraries and programs can use one precompiled header.
add_compile_options(-fPIC -fno-semantic-interposition -Wall -Wextra)
# Designated initialisers leave members out on purpose.
add_compile_options(-Wno-missing-field-initializers
                    $<$<CXX_COMPILER_ID:Clang>:-Wno-missing-designated-field-initializers>)
# The standard library's own stable_sort calls a function that it marks as deprecated.
add_compile_options(-Wno-deprecated-declarations)
# GCC 12 sees overlapping copies and unset values in inlined library code that has none.
add_compile_options($<$<CXX_COMPILER_ID:GNU>:-Wno-restrict> $<$<CXX_COMPILER_ID:GNU>:-Wno-maybe-uninitialized>)

# The program reads files that come from outside. Fortified calls need the optimiser, and hide from the sanitizers.
add_compile_options(-fstack-protector-strong -fstack-clash-protection)
add_compile_options("$<$<NOT:$<CONFIG:Debug>>:-U_FORTIFY_SOURCE;-D_FORTIFY_SOURCE=2>")
add_link_options(LINKER:-z,relro,-z,now,--as-needed)

option(TORVIC_SANITIZE "Build with the address and undefined-behaviour sanitizers" OFF)
if(TORVIC_SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
endif()

# Thin archives: the libraries never leave the build folder.
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcT <TARGET> <LINK_FLAGS> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_APPEND "<CMAKE_AR> qT <TARGET> <LINK_FLAGS> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_FINISH "")

find_program(CCACHE ccache)
if(CCACHE)
  # Without these settings nothing that uses a precompiled header is cached.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_DEPEND=1
      CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
  add_compile_options("$<$<CXX_COMPILER_ID:Clang>:SHELL:-Xclang -fno-pch-timestamp>"
                      $<$<CXX_COMPILER_ID:GNU>:-fpch-preprocess>)
endif()
