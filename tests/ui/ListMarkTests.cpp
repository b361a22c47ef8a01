/*
 * Checks how selection, alerts and guidelines mark views through a chain of mappers. The fixture
 * sends the letters 1 and 2 through the chain, which enters each view in a shared map under its
 * letter and gives it its first marks. The tests then change the state behind the marks, such as
 * the selected letter or a guideline notification, and read them back as one character per view.
 * Clearing a view takes it out of the map and removes its marks.
 */
#include "NoNotifications.h"
#include "ScreenFixture.h"
#include "meta/lobby/AlertNotificationManager.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "ui/controllers/ControllerBuildingExtensions.h"
#include "ui/framework/data/CompositeController.h"

namespace ui {

struct LetterViewData final : ISelectableView, IAlertListener, ICanShowGuideline {
  bool Selected = false;
  void SetSelected(bool value) override { Selected = value; }
};

// Tests a chain of mappers without a list, for the letters 1 and 2.
struct ListMarkTest : ScreenTest {
  ListMarkTest() {
    AddSelection(chain, letters, selected, {.CanBeDeselected = true});
    TrackAlerts(chain, letters, alerts, [this](int letter) { return letter == newLetter; });
    for (int i = 0; i < 2; ++i) chain.InitializeFrom(i + 1, views[i]);
  }
  // The result has one character per view in the order of the letters: "-x" means that only the
  // view of letter 2 is marked.
  std::string Marked(const Property<bool>& (*mark)(const LetterViewData&)) const {
    std::string marked;
    for (const LetterViewData& view : views) marked += mark(view).Value() ? "x" : "-";
    return marked;
  }
  std::string Alerts() const {
    return Marked([](const LetterViewData& view) -> const Property<bool>& { return view.ShowAlert; });
  }
  std::string Guidelines() const {
    return Marked([](const LetterViewData& view) -> const Property<bool>& { return view.GuidelineVisible; });
  }

  NoNotifications notifications;
  meta::AlertNotificationManager alerts{events, notifications};
  Property<std::optional<int>> selected;
  // The alert predicate reads this field whenever it runs, so a new value shows only once the
  // alerts are evaluated again.
  int newLetter = 2;
  std::array<LetterViewData, 2> views;
  CompositeController<int, LetterViewData> chain;
  // The initializer adds the map to the chain, so this field must stay below chain. It also puts
  // the map before the mappers that the constructor adds, which look up views in it.
  ICollectionMap<int, int, LetterViewData>& letters = AddMap(chain, [](const int& letter) { return letter; });
};

TEST_F(ListMarkTest, MapperChainsMarkSelectedAndNewRows) {
  EXPECT_EQ(Alerts(), "-x");
  newLetter = 1;
  // The predicate ignores the notification and compares with newLetter, so this alert only serves
  // to have both rows evaluated again when the events are processed.
  alerts.ActivateAlert(std::make_shared<meta::MailboxNotification>());
  events.ProcessEvents(0);
  EXPECT_EQ(Alerts(), "x-");
  views[1].SelectCommand.OnNext({});
  EXPECT_EQ(selected.Value(), 2);
  EXPECT_TRUE(views[1].Selected);

  for (LetterViewData& view : views) chain.Clear(view);
  EXPECT_EQ(letters.Count(), 0);
  EXPECT_EQ(Alerts(), "--");
  EXPECT_FALSE(views[1].Selected);
}

TEST_F(ListMarkTest, GuidelinesPointAtRows) {
  engine::SceneObject& list = *engine::Instantiate(app.LoadTemplate("UI/Button"));
  engine::SceneObject& row = *engine::Instantiate(app.LoadTemplate("UI/Button"));
  // Only the first view gets an object. The mapper can therefore name no object while just the
  // second view has a guideline.
  views[0].ElementObject = &row;
  int wanted = 1;
  using Notification = meta::QuestUiElementGuidelineNotificationData;
  GuidelineMapper<int, int, LetterViewData> mapper(list, letters,
                                                   {[](const auto& notification) {
                                                      // The id 0 becomes nullopt, a notification that
                                                      // names no row, while 7 is a letter that the map
                                                      // lacks. The two differ below: showing 7 leaves the
                                                      // marks at "-x", showing 0 removes them all.
                                                      const int id =
                                                          static_cast<const Notification&>(notification).UiElementId;
                                                      return id ? std::optional(id) : std::nullopt;
                                                    },
                                                    [&](int letter) { return letter == wanted; }});
  const auto show = [&](int letter, bool visible) {
    const Notification notification({}, meta::QuestUiElementGuidelineData(), {letter});
    mapper.SetGuidelineVisible(visible, &notification);
  };
  for (int i = 0; i < 2; ++i) mapper.InitializeFrom(i + 1, views[i]);
  EXPECT_EQ(Guidelines(), "x-");
  EXPECT_EQ(mapper.GetElementObjectWithActiveGuidelineForFollowGuidelineSupport(), &row);
  mapper.InitializeFrom(7, views[0]);  // this letter isn't in the list
  EXPECT_EQ(Guidelines(), "x-");

  show(2, true);
  EXPECT_EQ(Guidelines(), "xx");
  show(1, false);
  EXPECT_EQ(Guidelines(), "-x");
  show(7, true);
  EXPECT_EQ(Guidelines(), "-x");
  EXPECT_EQ(mapper.GetElementObjectWithActiveGuidelineForFollowGuidelineSupport(), nullptr);
  show(0, true);  // no row has this letter
  EXPECT_EQ(Guidelines(), "--");

  show(1, true);
  mapper.Clear(views[0]);  // the view may be reused for another row
  EXPECT_EQ(Guidelines(), "--");
  EXPECT_EQ(mapper.GetElementObjectWithActiveGuidelineForFollowGuidelineSupport(), nullptr);
}

// A mapper for every view that can show alerts.
struct AlwaysNew final : IController<int, IAlertListener> {
  void InitializeFrom(const int&, IAlertListener& view) override { view.ShowAlert.OnNext(true); }
  void Clear(IAlertListener& view) override { view.ShowAlert.OnNext(false); }
};

// The mapper knows only the base IAlertListener, and the adapter lets it join a chain of
// LetterViewData. Letter 1 isn't new for the tracker, but the added mapper still marks it, hence
// "xx". Clearing the first view leaves the tracked alert of the second.
TEST_F(ListMarkTest, MappersOfABaseServeTheWhole) {
  AddWithAdapter(chain, std::make_shared<AlwaysNew>());
  chain.InitializeFrom(1, views[0]);
  EXPECT_EQ(Alerts(), "xx");
  chain.Clear(views[0]);
  EXPECT_EQ(Alerts(), "-x");
}

}  // namespace ui
