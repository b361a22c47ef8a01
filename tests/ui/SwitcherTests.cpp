/*
 * Tests the components that show one of several children according to a state. The tests build
 * small templates with the children A, B and C through Make, drive a switcher and read the active
 * children back as one string of names. A child that no switcher refers to stays active, which is
 * why C turns up in the results of the two-way switchers. Colour and canvas group switchers are
 * checked through the colour and alpha of their targets instead.
 */
#include "ScreenFixture.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"
#include "ui/framework/style/GenericSwitcherType.h"
#include "ui/framework/style/Switchers.h"

namespace ui {

struct SwitcherTest : ScreenTest {
  // The names of the active children.
  static std::string Shown(const engine::Component& switcher) {
    std::string names;
    // The names come in child order, whatever the order of switching, so "AC" and "CA" can't both
    // occur.
    for (size_t i = 0; i < switcher.Object().ChildCount(); ++i) {
      const engine::SceneObject& child = switcher.Object().Child(i);
      if (child.IsActiveSelf()) names += child.Name();
    }
    return names;
  }

  // Continues the JSON that Make begins. It starts with a comma because it follows the components
  // array, and its last brackets close the children, the switcher object, the object list and the
  // root. C has no canvas group, so only A and B can be targets of a group switcher.
  static constexpr const char* kChildren = R"(, "children": [
      {"id": "a", "name": "A", "rect": {}, "components": [{"type": "BaseView", "id": "viewA"}, {"type": "CanvasGroup", "id": "groupA"}]},
      {"id": "b", "name": "B", "rect": {}, "components": [{"type": "BaseView", "id": "viewB"}, {"type": "CanvasGroup", "id": "groupB"}]},
      {"id": "c", "name": "C", "rect": {}, "components": [{"type": "BaseView", "id": "viewC"}]}]}]})";

  // The component text may hold several components separated by commas. Their references resolve
  // to the ids in kChildren. Passing false builds the object inactive, so that a test can set a
  // state before the first activation.
  template <class T>
  T& Make(const std::string& component, bool isActive = true) {
    // A template stays loaded under its address, so each switcher needs a new address.
    const std::string address = "Switcher" + std::to_string(++_count);
    app.Assets().AddFile(address, R"({"format": 1, "objects": [{"name": "Switcher", "rect": {}, "active": )" +
                                      std::string(isActive ? "true" : "false") + R"(, "components": [)" + component +
                                      "]" + kChildren);
    return Show<T>(address);
  }

 private:
  int _count = 0;
};

TEST_F(SwitcherTest, SwitchesBetweenTwoViews) {
  auto& objects = Make<Switcher>(R"({"type": "Switcher", "_normal": {"ref": "a"}, "_alternative": {"ref": "b"}})");
  EXPECT_EQ(Shown(objects), "AC");
  // Zero selects the normal view and -1 the alternative. Switch then flips from 0, so B shows
  // again.
  objects.SetState(-1);
  EXPECT_EQ(Shown(objects), "BC");
  objects.SetState(0);
  EXPECT_EQ(Shown(objects), "AC");
  objects.Switch();
  EXPECT_EQ(Shown(objects), "BC");

  // A state that is set while the object is inactive must survive the activation. Otherwise the
  // normal view would show here.
  auto& early = Make<SwitcherBaseView>(
      R"({"type": "SwitcherBaseView", "_normal": {"ref": "viewA"}, "_alternative": {"ref": "viewB"}})", false);
  early.SetAltState();
  early.Object().SetActive(true);
  EXPECT_EQ(Shown(early), "BC");
}

TEST_F(SwitcherTest, SwitchesBetweenManyViews) {
  // The default id 7 and the normal id 3 differ, so a result of C points to the default and A to
  // the normal state. The ids are not positions in the list.
  const std::string kMulti = R"({"type": "MultiSwitcher", "_defaultActiveId": 7, "_normalStateId": 3,
      "_objects": [{"Id": 3, "Object": {"ref": "a"}}, {"Id": 5, "Object": {"ref": "b"}}, {"Id": 7, "Object": {"ref": "c"}}]})";
  auto& many = Make<MultiSwitcher>(kMulti);
  EXPECT_EQ(Shown(many), "C");
  many.Switch();  // from the last to the first
  EXPECT_EQ(Shown(many), "A");
  many.SetState(5);
  EXPECT_EQ(Shown(many), "B");
  many.SetNormalState();
  EXPECT_EQ(Shown(many), "A");
  // No entry has the id 99, so the switcher falls back to its default 7, not to the normal state.
  many.SetState(99);
  EXPECT_EQ(Shown(many), "C");
  many.Disable();
  EXPECT_EQ(Shown(many), "");
  EXPECT_FALSE(many.IsActive(7));
  // The state was 7 before Disable too. A switcher that skipped an unchanged state would leave
  // everything hidden here.
  many.SetState(7);
  EXPECT_EQ(Shown(many), "C");

  auto& early = Make<MultiSwitcher>(kMulti, false);
  early.SetState(5);
  early.Object().SetActive(true);
  EXPECT_EQ(Shown(early), "B");

  // A switcher without a default begins with all groups hidden. An unknown state keeps the current group.
  auto& groups = Make<CanvasGroupMultiSwitcher>(R"({"type": "CanvasGroupMultiSwitcher",
      "_objects": [{"Id": 0, "Target": {"ref": "groupA"}}, {"Id": 1, "Target": {"ref": "groupB"}}]})");
  const auto& a = *groups.Object().FindChild("A")->Find<engine::CanvasGroup>();
  const auto& b = *groups.Object().FindChild("B")->Find<engine::CanvasGroup>();
  EXPECT_EQ(a.Alpha() + b.Alpha(), 0);
  groups.SetState(1);
  groups.SetState(99);
  EXPECT_EQ(a.Alpha(), 0);
  EXPECT_EQ(b.Alpha(), 1);
}

TEST_F(SwitcherTest, ColorsKeepTheOpacityOfTheirGraphics) {
  auto& all = Make<SwitchersCollection>(R"(
      {"type": "SwitchersCollection", "_switchers": [{"ref": "objects"}, {"ref": "colors"}]},
      {"type": "Switcher", "id": "objects", "_normal": {"ref": "a"}, "_alternative": {"ref": "b"}},
      {"type": "Image", "id": "image", "color": "#FFFFFF80"},
      {"type": "ColorSwitcher", "id": "colors", "_graphics": [{"ref": "image"}], "_normalColor": "#00FF00FF",
       "_altColor": "#FF0000FF"})");
  const auto color = [&] { return all.Find<engine::Image>()->GetColor().ToString(); };
  // The graphic's own alpha 80 is kept and the alpha FF of the switcher's colour is ignored:
  // #00FF00FF on #FFFFFF80 gives #00FF0080.
  EXPECT_EQ(color(), "#00FF0080");
  all.SetState(1);  // the normal state for colours, but not for objects
  EXPECT_EQ(color(), "#00FF0080");
  EXPECT_EQ(Shown(all), "BC");
  all.SetState(0);
  EXPECT_EQ(color(), "#FF000080");
  EXPECT_EQ(Shown(all), "AC");
}

enum class Mood { A, B, C };
void Describe(engine::TypeBuilder<Mood>& t) {
  t.Value("A", Mood::A).Value("B", Mood::B).Value("C", Mood::C);
}

struct MoodView final : BaseView {
  ENGINE_TYPE(MoodView)
  GenericSwitcher<Mood> Switcher;
};
void MoodView::Describe(engine::TypeBuilder<MoodView>& t) {
  t.Base<BaseView>();
  t.Field("Switcher", &MoodView::Switcher);
}

TEST_F(SwitcherTest, ViewsAreShownWhileOneEntrySelectsThem) {
  engine::TypeRegistry::Shared().Add<MoodView>();
  // A view may have several entries: viewA belongs to A and B. The entry for C has no view, and
  // the inverted entry shows viewB in each state except A.
  auto& view = Make<MoodView>(R"({"type": "MoodView", "Switcher": {"_objects": [
      {"Id": "A", "View": {"ref": "viewA"}}, {"Id": "B", "View": {"ref": "viewA"}}, {"Id": "C"},
      {"Id": "A", "Inverted": true, "View": {"ref": "viewB"}}]}})");
  std::string shown;
  // Mood A shows viewA and hides viewB, B shows both, and C shows only viewB. The third child is
  // always there, hence "AC ABC BC ". In mood A the entry for B doesn't match, yet it must not
  // hide viewA again.
  for (const Mood mood : {Mood::A, Mood::B, Mood::C}) {
    view.Switcher.SetState(mood);
    shown += Shown(view) + " ";
  }
  EXPECT_EQ(shown, "AC ABC BC ");

  const engine::LogCapture log;
  // The capture is created after the loop, so the count covers this call alone.
  GenericSwitcher<Mood>::Entry().SetActive(true);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Switcher has null reference by view"), 1);
}

}  // namespace ui
