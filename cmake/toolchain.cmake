set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)

# -fPIC everywhere, so that libraries and programs can use one precompiled header.
add_compile_options(-fPIC -fno-semantic-interposition -Wall -Wextra -Werror)
# Designated initialisers leave members out on purpose.
add_compile_options(-Wno-missing-field-initializers -Wno-missing-designated-field-initializers)
# The standard library's own stable_sort calls a function that it marks as deprecated.
add_compile_options(-Wno-deprecated-declarations)

option(TORVIC_SANITIZE "Build with the address and undefined-behaviour sanitizers" OFF)
if(TORVIC_SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
endif()

# Not mold: version 1.10 now and then places thread-local data so that the program cannot be loaded.
add_link_options(-fuse-ld=lld)

# Thin archives: the libraries never leave the build folder.
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcT <TARGET> <LINK_FLAGS> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_APPEND "<CMAKE_AR> qT <TARGET> <LINK_FLAGS> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_FINISH "")

find_program(CCACHE ccache)
if(CCACHE)
  # Without these settings nothing that uses a precompiled header is cached.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_DEPEND=1
      CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
  add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
endif()
