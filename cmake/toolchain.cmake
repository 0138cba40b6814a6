# Compiler flags that hold everywhere. Results of the battle must be equal in every build, so signed
# numbers wrap and floating-point expressions are never fused.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_POSITION_INDEPENDENT_CODE ON)

add_compile_options(-fwrapv -ffp-contract=off -fno-math-errno -Wall -Wextra -Werror)
if(CMAKE_CXX_COMPILER_ID STREQUAL "Clang" AND CMAKE_CXX_COMPILER_VERSION VERSION_GREATER_EQUAL 18)
  # Members that aren't named have their defaults, and the standard library may call what it has deprecated.
  add_compile_options($<$<COMPILE_LANGUAGE:CXX>:-Wno-missing-designated-field-initializers> -Wno-deprecated-declarations)
endif()
add_compile_options(-ffile-prefix-map=${CMAKE_SOURCE_DIR}/=)
if(CMAKE_CXX_COMPILER_ID MATCHES Clang)
  add_compile_options(-fcolor-diagnostics)
endif()
add_link_options(-fuse-ld=mold -Wl,--compress-debug-sections=zlib)
add_link_options($<$<CONFIG:Release>:-Wl,--icf=safe>)  # templates make much of the same code

# For generated code that is long and seldom runs: optimising the message classes takes four times as long.
set(quickly_compiled $<$<NOT:$<CONFIG:Release>>:-O0>)

set(ZARN_SANITIZE "" CACHE STRING "Sanitizers to build with, as -fsanitize= takes them")
if(ZARN_SANITIZE)
  add_compile_options(-fsanitize=${ZARN_SANITIZE} -fno-sanitize-recover=all -fno-omit-frame-pointer)
  add_link_options(-fsanitize=${ZARN_SANITIZE})
  if(ZARN_SANITIZE MATCHES address)  # locals stay on the stack, where the scripts' collector looks for its objects
    add_compile_options($<$<COMPILE_LANG_AND_ID:CXX,Clang>:-fsanitize-address-use-after-return=never>)
  endif()
endif()

# Build folders of one depth below the checkout share their cache entries, also with other checkouts.
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER
    ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_MAXSIZE=20G ${CCACHE})
  set(CMAKE_C_COMPILER_LAUNCHER ${CMAKE_CXX_COMPILER_LAUNCHER})
endif()
