// build_collision SCENE: writes the static bodies of a map ("Scenes/Depot") into the scene's folder.

#include "app/MapScene.h"

int main(int argc, char** argv) {
  return app::RunMapTool(argc, argv, app::MapScene::kCollisionFile, &app::MapScene::Collision);
}
