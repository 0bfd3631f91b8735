find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(ZLIB REQUIRED)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
find_package(pugixml REQUIRED)
pkg_check_modules(unicode REQUIRED IMPORTED_TARGET glib-2.0)  # comes with Pango
pkg_check_modules(drawing REQUIRED IMPORTED_TARGET sdl2 SDL2_image SDL2_mixer pangocairo)
include(GoogleTest)
# The packages add macros that would shut out the precompiled headers.
set_property(TARGET PkgConfig::unicode PkgConfig::drawing PROPERTY INTERFACE_COMPILE_OPTIONS)
