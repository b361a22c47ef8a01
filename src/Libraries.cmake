# Every library of the program, lowest first. A library links only what stands above it here; one whose folder
# has no source yet is passed over. TEST_LINKS names what the library's tests borrow from further down.

find_package(PkgConfig REQUIRED)
find_package(CURL REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(simdjson REQUIRED)
find_package(spdlog REQUIRED)

# --- The foundation: knows neither entities nor pictures and runs in every role.
duskhaul_library(engine/base      USES OpenSSL::Crypto)
duskhaul_library(engine/types     LINKS engine/base)
# The stack of errors is read by a library of GCC's own, whose header lies among those that only GCC may use.
execute_process(COMMAND gcc -print-file-name=include OUTPUT_VARIABLE gcc_include OUTPUT_STRIP_TRAILING_WHITESPACE)
file(COPY ${gcc_include}/backtrace.h DESTINATION ${CMAKE_BINARY_DIR}/backtrace)
add_library(gcc_backtrace INTERFACE)
target_include_directories(gcc_backtrace SYSTEM INTERFACE ${CMAKE_BINARY_DIR}/backtrace)
target_link_libraries(gcc_backtrace INTERFACE backtrace)

duskhaul_library(engine/log       LINKS engine/types USES spdlog::spdlog gcc_backtrace)
duskhaul_library(engine/serial    LINKS engine/log      TEST_LINKS engine/testing USES simdjson::simdjson)
duskhaul_library(engine/tasks     LINKS engine/serial   TEST_LINKS engine/testing)
duskhaul_library(engine/files     LINKS engine/tasks    TEST_LINKS engine/testing)
duskhaul_library(engine/platform  LINKS engine/files    TEST_LINKS engine/testing)
set_property(SOURCE ${CMAKE_SOURCE_DIR}/src/engine/platform/Platform.cpp
             PROPERTY COMPILE_DEFINITIONS DUSKHAUL_VERSION="${PROJECT_VERSION}")
duskhaul_library(engine/io        LINKS engine/platform TEST_LINKS engine/testing USES CURL::libcurl)
duskhaul_library(engine/process   LINKS engine/io       TEST_LINKS engine/testing)
duskhaul_library(engine/scope     LINKS engine/process  TEST_LINKS engine/testing)
duskhaul_library(engine/locale    LINKS engine/scope    TEST_LINKS engine/testing)
duskhaul_library(engine/services  LINKS engine/locale   TEST_LINKS engine/testing)
duskhaul_library(engine/testing   LINKS engine/services USES OpenSSL::SSL)

# --- The simulation layer: entities, fixed ticks, replication, rigid bodies, navigation meshes.
duskhaul_outside(bullet HEADERS bullet LIBRARIES BulletDynamics BulletCollision LinearMath)
duskhaul_outside(recast HEADERS recastnavigation LIBRARIES Recast Detour)
pkg_check_modules(ENET REQUIRED IMPORTED_TARGET libenet)

duskhaul_library(engine/math        LINKS engine/services)
duskhaul_library(engine/entity      LINKS engine/math        TEST_LINKS engine/testing)
duskhaul_library(engine/physics     LINKS engine/entity      TEST_LINKS engine/testing USES bullet)
duskhaul_library(engine/nav         LINKS engine/physics     TEST_LINKS engine/testing USES recast)
duskhaul_library(engine/transport   LINKS engine/nav         TEST_LINKS engine/testing USES PkgConfig::ENET)
duskhaul_library(engine/replication LINKS engine/transport   TEST_LINKS engine/simtest engine/testing)

# --- The scene and presentation layer.
pkg_check_modules(FREETYPE REQUIRED IMPORTED_TARGET freetype2)
pkg_check_modules(HARFBUZZ REQUIRED IMPORTED_TARGET harfbuzz)
pkg_check_modules(SDL2 REQUIRED IMPORTED_TARGET sdl2)
pkg_check_modules(GLES REQUIRED IMPORTED_TARGET glesv2 egl)
pkg_check_modules(OPENAL REQUIRED IMPORTED_TARGET openal)

duskhaul_library(engine/assets   LINKS engine/math   TEST_LINKS engine/scenetest engine/testing)
duskhaul_library(engine/scene    LINKS engine/assets TEST_LINKS engine/scenetest engine/testing)
duskhaul_library(engine/anim     LINKS engine/scene  TEST_LINKS engine/scenetest engine/testing)
duskhaul_library(engine/tween    LINKS engine/anim   TEST_LINKS engine/scenetest engine/testing)
duskhaul_library(engine/render   LINKS engine/tween  TEST_LINKS engine/scenetest engine/testing)
duskhaul_library(engine/audio    LINKS engine/render TEST_LINKS engine/scenetest engine/testing)
duskhaul_library(engine/device   LINKS engine/audio  TEST_LINKS engine/scenetest engine/testing)
duskhaul_library(engine/input    LINKS engine/device TEST_LINKS engine/scenetest engine/testing)
duskhaul_library(engine/ui       LINKS engine/input  TEST_LINKS engine/scenetest engine/testing
                                 USES PkgConfig::FREETYPE PkgConfig::HARFBUZZ)
duskhaul_library(engine/hudnav   LINKS engine/ui     TEST_LINKS engine/scenetest engine/testing)

# --- Where both meet, and what only tests and clients link.
duskhaul_library(engine/bridge    LINKS engine/replication engine/render TEST_LINKS engine/simtest engine/scenetest engine/testing)
duskhaul_library(engine/simtest   LINKS engine/bridge engine/replication engine/testing)
duskhaul_library(engine/backend   LINKS engine/hudnav engine/ui TEST_LINKS engine/scenetest engine/testing
                                  USES PkgConfig::SDL2 PkgConfig::GLES PkgConfig::OPENAL)
duskhaul_library(engine/scenetest LINKS engine/hudnav engine/ui engine/testing)

# --- The game. The first three know the foundation, vectors and assets, but neither entities nor scene objects.
duskhaul_library(core   LINKS engine/assets   TEST_LINKS engine/testing)
duskhaul_library(items  LINKS core            TEST_LINKS engine/testing)
duskhaul_library(meta   LINKS items           TEST_LINKS metatest)
duskhaul_library(metatest LINKS meta engine/testing)  # accounts for tests
duskhaul_library(net    LINKS meta engine/replication TEST_LINKS metatest engine/simtest)
# What raids and menus are seen and heard with; the client outside of raids; the rules by which characters,
# weapons and items act; one raid from its start to its results.
duskhaul_library(battle/stage  LINKS net engine/bridge engine/ui TEST_LINKS metatest engine/simtest engine/scenetest engine/testing)
duskhaul_library(battle/client LINKS battle/stage TEST_LINKS metatest engine/simtest engine/scenetest engine/testing)
duskhaul_library(battle/rules  LINKS battle/client TEST_LINKS metatest engine/simtest engine/scenetest engine/testing)
duskhaul_library(battle/raid   LINKS battle/rules TEST_LINKS battletest metatest engine/simtest engine/scenetest engine/testing)
duskhaul_library(battletest LINKS battle/raid engine/simtest engine/testing USES GTest::gtest)  # raids for tests
duskhaul_library(ai     LINKS battle/raid     TEST_LINKS aitest)
duskhaul_library(aitest LINKS ai battletest engine/scenetest)  # bots for tests
duskhaul_library(cheats LINKS ai              TEST_LINKS battletest metatest engine/simtest engine/scenetest engine/testing)
duskhaul_library(ui     LINKS cheats ai battle/raid engine/hudnav engine/ui TEST_LINKS metatest engine/scenetest engine/testing)
duskhaul_library(app    LINKS ui cheats ai battle/raid net engine/backend TEST_LINKS engine/simtest engine/scenetest engine/testing)

duskhaul_executable(duskhaul src/app/Main.cpp LINKS app)

# --- Content tools, each a folder below tools/.
duskhaul_executable(check_templates tools/check_templates/*.cpp LINKS app)
duskhaul_executable(preview tools/preview/Main.cpp LINKS app USES stb)
duskhaul_executable(build_navmesh tools/build_navmesh/Main.cpp LINKS app)
duskhaul_executable(build_collision tools/build_collision/Main.cpp LINKS app)
duskhaul_executable(import_content tools/import_content/*.cpp LINKS app USES stb)
duskhaul_executable(make_sounds tools/make_sounds/Main.cpp LINKS engine/audio)
duskhaul_executable(sample_holds tools/sample_holds/Main.cpp LINKS app)

# --- A small match over a bad link, to watch the network at work.
duskhaul_executable(yard tools/yard/Main.cpp LINKS engine/simtest)
duskhaul_finish()
