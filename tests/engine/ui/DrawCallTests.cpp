/*
 * Loads a screen and a cell from JSON templates, fills a grid with 100 cells and compares the
 * renderer's record of one frame with the exact expected lines.
 */
#include "engine/render/NullRenderer.h"
#include "engine/scenetest/HeadlessApp.h"

namespace engine {

// Any number of equal cells needs only a draw for each look within a cell, here three.
TEST(DrawCalls, EqualItemCellsShareDrawCalls) {
  HeadlessApp app;
  NullRenderer recorder(true);
  app.Assets().AddFile("Icons", R"({"format": 1, "width": 64, "height": 64})");
  app.Assets().AddFile("Cell", R"({ "format": 1, "objects": [ { "name": "Cell", "rect": {"size": [90, 90]},
      "components": [ {"type": "Image", "color": "#22303CFF"} ], "children": [
        {"name": "Icon", "rect": {"size": [80, 80]}, "components": [ {"type": "Image", "sprite": {"asset": "Icons"}} ]},
        {"name": "Count", "rect": {"size": [80, 20], "position": [0, -30]},
         "components": [ {"type": "Label", "text": "x120", "fontSize": 18} ]} ] } ] })");
  app.Assets().AddFile("Screen", R"({ "format": 1, "objects": [ { "name": "Screen", "rect": {},
      "components": [ {"type": "Canvas"} ], "children": [
        {"name": "Grid", "rect": {"size": [1000, 1000]},
         "components": [ {"type": "GridGroup", "cellSize": [90, 90], "spacing": [5, 5]} ]} ] } ] })");
  SceneObject* grid = Instantiate(app.LoadTemplate("Screen"))->FindChild("Grid");
  for (int i = 0; i < 100; ++i) Instantiate(app.LoadTemplate("Cell"), grid);
  app.Step();
  // Drops the lines of the first frame, so the comparison covers only the second one.
  recorder.TakeRecord();
  app.Step();
  // Each quad counts as 6. The backgrounds and the icons are 100 quads each, which gives 600
  // twice, and "x120" has four letters: 100 * 4 * 6 = 2400.
  const std::vector<std::string> expected = {"Overlay", " Canvas", "  Canvas 600", "  Canvas 600", "  Text 2400"};
  EXPECT_EQ(recorder.TakeRecord(), expected);
}

}  // namespace engine
