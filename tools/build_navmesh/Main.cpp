// build_navmesh SCENE: works out where bots can walk on a map ("Scenes/Depot") and writes it into the scene's folder.

#include "app/MapScene.h"

int main(int argc, char** argv) {
  return app::RunMapTool(argc, argv, app::MapScene::kNavigationFile, &app::MapScene::Navigation);
}
