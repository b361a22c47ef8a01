/*
 * Checks fades that swap content while it is invisible, and labels that count from one number to
 * another. A small component holds the fade so that its canvas group can be wired in a template,
 * and the fixture keeps pointers to the panel, its group and a nested group. Step lengths are
 * chosen to land just before and just after each turning point.
 */
#include <array>

#include "ScreenFixture.h"
#include "engine/base/Culture.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "ui/framework/animation/FadeAnimation.h"
#include "ui/framework/animation/UiTextTweens.h"

namespace ui {

class FadingPanel final : public engine::Component {
 public:
  ENGINE_TYPE(FadingPanel)
  FadeAnimation Fade;
};

void FadingPanel::Describe(engine::TypeBuilder<FadingPanel>& t) {
  t.Base<engine::Component>();
  t.Field("Fade", &FadingPanel::Fade);
}

class FadeTest : public ScreenTest {
 protected:
  FadeTest() {
    // The template names FadingPanel, so the type must be registered before Show() reads it.
    engine::TypeRegistry::Shared().Add<FadingPanel>();
    app.Assets().AddFile("Panel", R"({"format": 1, "objects": [{"name": "Panel", "rect": {}, "components": [
        {"type": "CanvasGroup", "id": "group"},
        {"type": "FadingPanel", "Fade": {"_canvasGroup": {"ref": "group"}}}],
      "children": [{"name": "Follower", "rect": {}, "components": [{"type": "CanvasGroup"}]}]}]})");
    panel = &Show<FadingPanel>("Panel");
    group = panel->Find<engine::CanvasGroup>();
    follower = panel->Object().FindChild("Follower")->Find<engine::CanvasGroup>();
  }

  FadingPanel* panel;
  engine::CanvasGroup* group;
  engine::CanvasGroup* follower;
};

TEST_F(FadeTest, ContentChangesWhileItIsUnseen) {
  // The null entry has to be skipped without keeping the follower from being faded.
  const std::array<engine::CanvasGroup*, 2> nested = {nullptr, follower};
  panel->Fade.AddNestedCanvasGroups(nested);
  int changes = 0;
  float alphaAtChange = 1;
  const auto change = [&] {
    ++changes;
    alphaAtChange = group->Alpha();
  };
  panel->Fade.Play(change);
  panel->Fade.Play(change);  // replaces the first call
  // Each half of the fade takes about 0.3 s. The checks fall at 0.28 and 0.32 s, around the
  // change, and at 0.58 and 0.62 s, around the end.
  app.Step(0.28);
  EXPECT_EQ(changes, 0);
  app.Step(0.04);
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(alphaAtChange, 0);
  app.Step(0.26);
  EXPECT_LT(group->Alpha(), 1);
  EXPECT_EQ(follower->Alpha(), group->Alpha());
  app.Step(0.04);
  EXPECT_EQ(group->Alpha(), 1);
  EXPECT_EQ(follower->Alpha(), 1);
  EXPECT_EQ(changes, 1);

  // Below some small alpha the fade out is skipped: Play() sets 0 at once, and the change follows
  // within the next short step instead of after 0.3 s.
  group->SetAlpha(0.04f);
  panel->Fade.Play(change);
  EXPECT_EQ(group->Alpha(), 0) << "a panel that is almost invisible isn't faded out";
  app.Step(0.01);
  EXPECT_EQ(changes, 2);
}

TEST_F(FadeTest, FadesEndWithTheirOwner) {
  int changes = 0;
  panel->Fade.Play([&] { ++changes; });
  app.Step(0.1);
  // Destroys the owner during the fade out, before the change is due. The callback must not run in
  // the second that follows, and panel must not be used after this line.
  engine::DestroyNow(panel);
  for (int i = 0; i < 10; ++i) app.Step(0.1);
  EXPECT_EQ(changes, 0);
}

TEST_F(ScreenTest, NumbersCountTenUnitsASecond) {
  app.Assets().AddFile(
      "Count", R"({"format": 1, "objects": [{"name": "Count", "rect": {}, "components": [{"type": "Label"}]}]})");
  auto& label = Show<engine::Label>("Count");
  // Start and end are equal, so the final text must appear without a step.
  UiTextTweens::DoPartialCounter(label, 7, 7, "{0}/{1}", "20");
  EXPECT_EQ(label.Text(), "7/20");
  // Ten units take one second. After 0.52 s about five have been counted, which gives 1,000, and
  // after 1.04 s the count has stopped at its end. The last argument adds the thousands
  // separators; the total is ready-made text.
  UiTextTweens::DoPartialCounter(label, 995, 1005, "{0} of {1}", "2,000", true);
  app.Step(0.52);
  EXPECT_EQ(label.Text(), "1,000 of 2,000");
  app.Step(0.52);
  EXPECT_EQ(label.Text(), "1,005 of 2,000");
}

}  // namespace ui
