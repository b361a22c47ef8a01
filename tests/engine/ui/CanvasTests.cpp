/*
 * Builds small trees of UI objects under one canvas, runs frames in a headless app and compares
 * the resulting pieces with figures worked out by hand. A change to a transform, mask, group or
 * graphic reaches the pieces only when the app steps, so the tests change something, draw, then
 * look at vertices, tint and mask. Two tests look at the renderer's record instead, and some use a
 * graphic that counts its own draws to show that work was saved. The list tests move rows in and
 * out of a masked view, where skipped updates would show up as wrong corners.
 */
#include <random>

#include "engine/render/Camera.h"
#include "engine/render/CanvasPicture.h"
#include "engine/render/NullRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/GraphicPainter.h"
#include "engine/ui/Label.h"

namespace engine {
namespace {

// Looks at the pieces that a canvas hands to the renderer.
class CanvasTest : public testing::Test {
 protected:
  CanvasTest() : canvas(CreateObject<RectTransform>("Canvas").AddComponent<Canvas>()) {}

  // The size is set before the component is added. With the default of 100 x 100 and no offset, a
  // graphic reaches from -50 to 50 around the middle of its parent, which is where most expected
  // corners come from.
  template <class T>
  T& Add(SceneObject& parent, Vec2 size = {100, 100}) {
    SceneObject& object = CreateObject<RectTransform>("Graphic", &parent);
    RectTransform::Of(object)->SetSizeDelta(size);
    return object.AddComponent<T>();
  }
  // Runs one frame first, so changes made since the last call are in the result. The reference
  // points into the live picture, and a later frame can change what it shows.
  const std::vector<std::shared_ptr<const CanvasPiece>>& Draw() {
    app.Step();
    return CanvasPicture::InOrder()[0]->pieces;
  }
  // The corners of the first piece, as "(-50, -50) (0, -50) ...".
  std::string Corners() {
    // Needs at least one piece, so tests of hidden graphics ask for an empty list instead. Adding
    // 0.0f turns a rounded -0 into 0, which would otherwise spoil the comparison of texts.
    std::string text;
    for (const CanvasVertex& vertex : Draw()[0]->vertices)
      text += (text.empty() ? "" : " ") +
              Vec2{std::round(vertex.position.x) + 0.0f, std::round(vertex.position.y) + 0.0f}.ToString();
    return text;
  }

  // Members are set up in this order, so the app and the recorder exist before the constructor
  // creates the canvas object.
  HeadlessApp app;
  NullRenderer recorder{true};
  Canvas& canvas;
};

// In tree order the 300 graphics alternate between background, icon and number. Five lines can
// only come out if the canvas gathers equal looks across cells that do not overlap.
TEST_F(CanvasTest, EqualCellsAreDrawnTogether) {
  const auto sprite =
      std::make_shared<Sprite>(AssetRef<Texture>(std::make_shared<Texture>(64, 64)), Rect{0, 0, 64, 64});
  SceneObject& grid = CreateObject<RectTransform>("Grid", &canvas.Object());
  grid.AddComponent<GridGroup>().SetConstraint(GridGroup::Constraint::FixedColumns, 10);
  for (int i = 0; i < 100; ++i) {
    auto& back = Add<Image>(grid);
    Add<Image>(back.Object(), {60, 60}).SetSprite(AssetRef<Sprite>(sprite));
    Add<Label>(back.Object()).SetText(std::to_string(i));
  }
  app.Step();
  // Throws away what the first frame recorded, so that the lines below belong to a single frame.
  recorder.TakeRecord();
  app.Step();
  const std::vector<std::string> lines = recorder.TakeRecord();
  // Two headings, then a draw each for all backgrounds, all icons and all numbers.
  EXPECT_EQ(lines.size(), 5u) << testing::PrintToString(lines);
}

TEST_F(CanvasTest, GroupsAndMasksReachAllBelow) {
  SceneObject& window = CreateObject<RectTransform>("Window", &canvas.Object());
  auto& mask = window.AddComponent<RectMask>();
  auto& outer = window.AddComponent<CanvasGroup>();
  SceneObject& inner = CreateObject<RectTransform>("Inner", &window);
  auto& group = inner.AddComponent<CanvasGroup>();
  auto& image = Add<Image>(inner, {300, 300});
  const auto& pieces = Draw();
  ASSERT_EQ(pieces.size(), 1u);
  // This reference is used after later draws, so the test also relies on the canvas updating the
  // same piece in place.
  const CanvasPiece& piece = *pieces[0];
  EXPECT_EQ(piece.mask, (Rect{-50, -50, 100, 100}));
  outer.SetAlpha(0.5f);
  group.SetAlpha(0.5f);
  image.SetRendererColor({1, 0, 0, 0.8f});
  mask.SetPadding({10, 0, 0, 20});
  mask.SetSoftness({5, 0});
  Draw();
  // The alphas of both groups and of the image are multiplied: 0.5 * 0.5 * 0.8 = 0.2.
  EXPECT_EQ(piece.tint, (Color{1, 0, 0, 0.2f}));
  // Padding of 10 on the left moves x from -50 to -40 and leaves a width of 90. The 20 at the top
  // only take height away, so y stays at -50.
  EXPECT_EQ(piece.mask, (Rect{-40, -50, 90, 80}));
  EXPECT_EQ(piece.maskSoftness, (Vec2{5, 0}));
  // A mask inside another mask can only make the visible area smaller.
  inner.AddComponent<RectMask>();
  // The inner mask now spans -10 to 90 across and -50 to 50 upwards. Its overlap with the outer
  // one, -40 to 50 and -50 to 30, is 60 wide and 80 high.
  inner.GetTransform().SetLocalPosition({40, 0, 0});
  Draw();
  EXPECT_EQ(piece.mask, (Rect{-10, -50, 60, 80}));
  recorder.TakeRecord();
  image.GetTransform().SetLocalPosition({500, 0, 0});
  Draw();
  EXPECT_EQ(recorder.TakeRecord().size(), 1u) << "graphics outside all masks are not drawn";
  window.SetActive(false);
  EXPECT_TRUE(Draw().empty());
}

TEST_F(CanvasTest, GraphicsFollowTheirTransforms) {
  SceneObject& panel = CreateObject<RectTransform>("Panel", &canvas.Object());
  Add<Image>(panel);
  EXPECT_EQ(Corners(), "(-50, -50) (-50, 50) (50, 50) (50, -50)");
  // A quarter turn takes (x, y) to (-y, x), then 10 is added to x: the corner (-50, -50) becomes
  // (60, -50). The order of the corners stays that of the unturned quad.
  panel.GetTransform().SetLocalPose({10, 0, 0}, Quat::Euler(0, 0, 90));
  EXPECT_EQ(Corners(), "(60, -50) (-40, -50) (-40, 50) (60, 50)");
  RectTransform::Of(panel.Child(0))->SetSize({20, 40});
  EXPECT_EQ(Corners(), "(30, -10) (-10, -10) (-10, 10) (30, 10)");

  // Graphics below a disabled canvas are hidden, even if their own canvas is enabled.
  SceneObject& other = CreateObject<RectTransform>("Other", &canvas.Object());
  auto& nested = other.AddComponent<Canvas>();
  panel.SetParent(&other);
  EXPECT_EQ(Draw().size(), 1u);
  nested.SetEnabled(false);
  EXPECT_TRUE(Draw().empty());
}

// Counts how often the canvas asks for its shape. It adds one quad that fills its rect, so its
// corners can be compared like those of an image.
class CountedGraphic final : public Graphic {
 public:
  ENGINE_TYPE(CountedGraphic)
  int drawn = 0;

 protected:
  void Draw(GraphicPainter& painter) override {
    ++drawn;
    painter.AddRect({}, GetRect().LocalRect(), {0, 0, 1, 1}, {});
  }
};
void CountedGraphic::Describe(TypeBuilder<CountedGraphic>& t) {
  t.Base<Graphic>();
}

// Moving, masking and adding siblings must change the piece without another call of the graphic's
// Draw, so the count stays at 1.
TEST_F(CanvasTest, MovedGraphicsAreNotRebuilt) {
  SceneObject& list = CreateObject<RectTransform>("List", &canvas.Object());
  auto& row = Add<CountedGraphic>(list);
  Draw();
  list.GetTransform().SetLocalPosition({0, 30, 0});
  EXPECT_EQ(Corners(), "(-50, -20) (-50, 80) (50, 80) (50, -20)");
  Add<Image>(list);
  row.GetTransform().SetLocalPosition({10, 0, 0});
  EXPECT_EQ(Corners(), "(-40, -20) (-40, 80) (60, 80) (60, -20)");
  EXPECT_EQ(row.drawn, 1);
  list.AddComponent<RectMask>();
  Draw();
  EXPECT_TRUE(Draw()[0]->isMasked);
  EXPECT_EQ(row.drawn, 1);
  // The row sits 10 to the right in a list at height 30. Doubled, its middle is at (20, 30) and it
  // reaches 100 to each side: -80 to 120 and -70 to 130.
  list.GetTransform().SetLocalScale({2, 2, 1});
  EXPECT_EQ(Corners(), "(-80, -70) (-80, 130) (120, 130) (120, -70)");
}

// Each row of a long list hides itself from the canvas until it is scrolled into view.
TEST_F(CanvasTest, GraphicsOutOfViewAreUpdatedWhenSeen) {
  SceneObject& view = CreateObject<RectTransform>("View", &canvas.Object());
  view.AddComponent<RectMask>();
  auto& group = view.AddComponent<CanvasGroup>();
  SceneObject& row = CreateObject<RectTransform>("Row", &view);
  row.AddComponent<RectMask>();
  // The view's mask ends at 50 and the row's own mask now starts at 450, so they share no area and
  // the cell is not even drawn once.
  row.GetTransform().SetLocalPosition({0, 500, 0});
  SceneObject& cell = CreateObject<RectTransform>("Cell", &row);
  auto& graphic = cell.AddComponent<CountedGraphic>();
  EXPECT_TRUE(Draw().empty());
  EXPECT_EQ(graphic.drawn, 0);
  // Changed while the row is out of view. The new alpha must still arrive when the row comes back.
  group.SetAlpha(0.5f);
  Draw();
  row.GetTransform().SetLocalPosition({0, 20, 0});
  EXPECT_EQ(Corners(), "(-50, -30) (-50, 70) (50, 70) (50, -30)");
  EXPECT_EQ(Draw()[0]->tint.a, 0.5f);

  row.GetTransform().SetLocalPosition({0, 500, 0});
  EXPECT_TRUE(Draw().empty());
  // Both the place and the alpha change while the graphic is hidden, this time after it has been
  // drawn once.
  cell.GetTransform().SetLocalPosition({10, 0, 0});
  group.SetAlpha(1);
  Draw();
  row.GetTransform().SetLocalPosition({0, 0, 0});
  EXPECT_EQ(Corners(), "(-40, -50) (-40, 50) (60, 50) (60, -50)");
  EXPECT_EQ(Draw()[0]->tint.a, 1.0f);
  EXPECT_EQ(graphic.drawn, 1) << "a graphic that was only moved is not drawn anew";
}

// The canvas skips runs of hidden rows in a list of 40 rows.
TEST_F(CanvasTest, LongListsShowTheRowsInView) {
  SceneObject& view = CreateObject<RectTransform>("View", &canvas.Object());
  view.AddComponent<RectMask>();
  SceneObject& content = CreateObject<RectTransform>("Content", &view);
  std::vector<SceneObject*> rows;
  for (int i = 0; i < 40; ++i) {
    Add<RectMask>(content, {100, 20});
    rows.push_back(&content.Child(i));
    Add<CountedGraphic>(*rows.back(), {100, 20});
    rows.back()->GetTransform().SetLocalPosition({0, static_cast<float>(i) * -20, 0});
  }
  // Lists the lower edge of each piece, in the order of the pieces. A row with its middle at 40
  // and a height of 20 shows up as 30.
  const auto shown = [&] {
    std::string text;
    for (const auto& piece : Draw()) text += std::to_string(std::lround(piece->vertices[0].position.y)) + " ";
    return text;
  };
  const auto scroll = [&](float way) { content.GetTransform().SetLocalPosition({0, way, 0}); };
  // With the content at 40, rows 0 to 4 have their middles at 40, 20, 0, -20 and -40. The next
  // rows on either side only touch the edge of the view and are left out.
  const std::string five = "30 10 -10 -30 -50 ";
  scroll(40);
  EXPECT_EQ(shown(), five);
  // Each way is a multiple of the row height, so other rows give the same five numbers: at 400
  // they are rows 18 to 22. The jumps go in both directions.
  for (const float way : {400, 740, 60, 700, 40}) {
    scroll(way);
    EXPECT_EQ(shown(), five) << way;
  }
  scroll(2000);
  EXPECT_EQ(shown(), "");
  // Puts one row far from its neighbours: 2000 - 2000 = 0, so its lower edge is at -10 while the
  // rows around it stay hidden.
  rows[30]->GetTransform().SetLocalPosition({0, -2000, 0});
  EXPECT_EQ(shown(), "-10 ");
  // The row's middle is at 2000 - 780 = 1220, and with a height of 2600 it reaches down to -80.
  // Its graphic is still 20 high, hence the 1210.
  RectTransform::Of(*rows[39])->SetSizeDelta({100, 2600});
  EXPECT_EQ(shown(), "-10 1210 ") << "a row that grows into view must be shown";
  RectTransform::Of(*rows[39])->SetSizeDelta({100, 20});
  DestroyNow(rows[30]);
  scroll(400);
  EXPECT_EQ(shown(), five);
}

// After any change, a list must look like a list that is drawn for the first time.
TEST_F(CanvasTest, ChangedListsLookLikeNewOnes) {
  SceneObject& view = CreateObject<RectTransform>("View", &canvas.Object());
  view.AddComponent<RectMask>();
  SceneObject& content = CreateObject<RectTransform>("Content", &view);
  for (int i = 0; i < 40; ++i) {
    SceneObject& row = Add<CountedGraphic>(content, {100, 20}).Object();
    row.AddComponent<RectMask>();
    row.AddComponent<CanvasGroup>();
    for (int cell = 0; cell < 5; ++cell) Add<CountedGraphic>(row, {10, 10}).Object().AddComponent<RectMask>();
  }
  // Flattens the picture to plain numbers: corners, alpha and mask of each piece. A missing or
  // extra piece changes the length of the list.
  const auto look = [this] {
    std::vector<float> values;
    for (const auto& piece : Draw()) {
      for (const CanvasVertex& vertex : piece->vertices)
        values.insert(values.end(), {vertex.position.x, vertex.position.y});
      values.insert(values.end(), {piece->tint.a, piece->mask.x, piece->mask.y, piece->mask.width, piece->mask.height});
    }
    return values;
  };
  // Uses the default seed, so each run makes the same changes and a failing step can be repeated.
  std::minstd_rand random;
  const auto draw = [&random](uint32_t end) { return static_cast<float>(random() % end); };
  for (int step = 0; step < 2000; ++step) {
    const auto change = random() % 8;
    SceneObject& row = content.Child(random() % content.ChildCount());
    // Even changes act on the whole content and odd ones on a single row. Content moves up and
    // rows move down, so rows keep passing through the view.
    Transform& transform = (change % 2 == 0 ? content : row).GetTransform();
    if (change < 4) transform.SetLocalPosition({draw(80) - 40, draw(1000) * (change % 2 == 0 ? 1.0f : -1.0f), 0});
    if (change == 4 || change == 5) transform.SetLocalPose(transform.LocalPosition(), Quat::Euler(0, 0, draw(3) * 45));
    if (change == 6) row.Find<CanvasGroup>()->SetAlpha(draw(10) / 10);
    if (change == 7) RectTransform::Of(row)->SetSizeDelta({draw(120), draw(400)});
    const std::vector<float> now = look();
    if (step % 5 != 0) continue;
    // The frame without the view drops its pieces, so the next look is built up from nothing.
    // Without that Draw, hiding and showing would fall into the same frame.
    view.SetActive(false);
    Draw();
    view.SetActive(true);
    const std::vector<float> anew = look();
    ASSERT_EQ(now.size(), anew.size()) << step;
    for (size_t i = 0; i < now.size(); ++i) ASSERT_NEAR(now[i], anew[i], 0.05f) << step;
  }
}

TEST_F(CanvasTest, ImagesAreStretchedSlicedAndFilled) {
  auto& image = Add<Image>(canvas.Object());
  image.SetSprite(AssetRef<Sprite>(std::make_shared<Sprite>(AssetRef<Texture>(std::make_shared<Texture>(64, 64)),
                                                            Rect{0, 0, 64, 64}, Vec2{0.5f, 0.5f}, 100.0f,
                                                            SpriteBorder{8, 8, 16, 16})));
  EXPECT_EQ(Draw()[0]->vertices.size(), 4u);
  image.SetKind(ImageKind::Sliced);
  const CanvasPiece& piece = *Draw()[0];
  // Nine parts with four corners each. Corner 2 is the inner corner of the first part, 8 in from
  // the edge, and corner 32 starts the last part, 16 before the far edge: 50 - 16 = 34.
  ASSERT_EQ(piece.vertices.size(), 36u);
  EXPECT_EQ(piece.vertices[2].position, (Vec3{-42, -42, 0}));
  EXPECT_EQ(piece.vertices[2].uv, (Vec2{0.125f, 0.125f}));
  EXPECT_EQ(piece.vertices[32].position, (Vec3{34, 34, 0}));
  // Leaves 20 units for the 40 pixels between the borders: half of the pixels are shown.
  image.GetRect().SetSize({44, 44});
  // Corner 12 starts the lower part of the middle column. The 20 pixels shown are the middle ones
  // of 40, so they begin at 8 + 10 = 18, and 18 / 64 = 0.28125.
  EXPECT_EQ(Draw()[0]->vertices[12].uv, (Vec2{0.28125f, 0}));
  image.GetRect().SetSize({100, 100});

  image.SetKind(ImageKind::Filled);
  image.SetFillAmount(0.25f);
  EXPECT_EQ(Corners(), "(-50, -50) (-50, 50) (-25, 50) (-25, -50)");
  image.SetFill(FillMethod::Vertical, true);
  EXPECT_EQ(Corners(), "(-50, 25) (-50, 50) (50, 50) (50, 25)");
  image.SetFill(FillMethod::Radial, false);
  // A quarter turn clockwise from the top needs two triangles. Each is stored as a quad whose last
  // two corners are the same.
  EXPECT_EQ(Corners(), "(0, 0) (0, 50) (50, 50) (50, 50) (0, 0) (50, 50) (50, 0) (50, 0)");
  image.SetFillAmount(0);
  EXPECT_TRUE(Draw().empty());
}

TEST_F(CanvasTest, GradientsShadeSingleQuadsOrTheWholeGraphic) {
  auto& label = Add<Label>(canvas.Object(), {400, 100});
  label.SetText("lll");
  auto& gradient = label.Object().AddComponent<GradientEffect>();
  gradient.SetDirection(GradientDir::Horizontal);
  gradient.SetColors({0, 0, 0, 1}, {1, 0, 0, 1});
  // Corners 0 and 1 of a quad are on its left and 2 and 3 on its right, so 4 and 6 are the two
  // sides of the middle letter.
  const auto reds = [&] {
    std::vector<int> reds;
    for (const CanvasVertex& vertex : Draw()[0]->vertices) reds.push_back(vertex.color.r);
    return reds;
  };
  std::vector<int> shades = reds();
  ASSERT_EQ(shades.size(), 12u);
  EXPECT_EQ(shades[0], 0);
  EXPECT_EQ(shades[11], 255);
  EXPECT_NEAR((shades[4] + shades[6]) / 2, 127, 3);
  gradient.SetMode(GradientMode::Local);
  shades = reds();
  EXPECT_EQ(shades[4], 0);
  EXPECT_EQ(shades[6], 255);
}

TEST_F(CanvasTest, LabelsShowAsManyCharactersAsTheyMay) {
  auto& label = Add<Label>(canvas.Object(), {400, 100});
  label.SetText("<color=#FF0000>a</color> bc");
  EXPECT_EQ(Draw()[0]->vertices.size(), 12u);
  EXPECT_EQ(Draw()[0]->vertices[0].color, (Color32{255, 0, 0, 255}));
  // The space counts as a character but has no quad. Three characters are "a", the space and "b",
  // which makes two quads, while the character count stays at 4.
  label.SetMaxVisibleCharacters(3);
  EXPECT_EQ(Draw()[0]->vertices.size(), 8u);
  EXPECT_EQ(label.CharacterCount(), 4);
}

}  // namespace
}  // namespace engine
