/*
 * Holds the observable state of the ranking screen and the views that display it. A controller
 * writes to the properties of LeaderboardViewData, and the bound views follow; selections and
 * clicks travel the other way through the same object. A row derives its style itself from two
 * flags, so nobody else has to set it. The view data has to exist as long as a view is bound to
 * it.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "items/account/ILeaderboardManager.h"
#include "ui/controllers/UiStyleBinding.h"
#include "ui/framework/data/ListViewData.h"
#include "ui/framework/lists/GenericListView.h"
#include "ui/framework/lists/RecyclableListController.h"

namespace ui {

// A row of a ranking, or the player's own row below it.
class LeaderboardEntryViewData final : public ISelectableView {
 public:
  // The three styles exclude each other. A row that is both the player's own and selected is shown
  // as Selected.
  enum class Style { Default = 0, Selected = 1, Own = 2 };

  Property<std::string> Place;
  Property<std::string> Name;
  Property<std::string> Score;
  Property<bool> OwnEntry;  // the row is the player's own
  Property<bool> Selected;
  Property<Style> PanelStyle;  // depends on the two properties above

  // Changes the flag and leaves the style to the subscription below.
  void SetSelected(bool value) override { Selected.OnNext(value); }

 private:
  // With OwnEntry true, selecting the row gives Selected, and deselecting it gives Own again, not
  // Default.
  void UpdateStyle() {
    const Style unselected = OwnEntry.Value() ? Style::Own : Style::Default;
    PanelStyle.OnNext(Selected.Value() ? Style::Selected : unselected);
  }

  // Both subscriptions are declared after the properties, so they are created later and destroyed
  // earlier than what they watch. They capture this, so the row has to stay at its address.
  const engine::Subscription _ownChanges = OwnEntry.Subscribe([this](bool) { UpdateStyle(); });
  const engine::Subscription _selectedChanges = Selected.Subscribe([this](bool) { UpdateStyle(); });
};
void Describe(engine::TypeBuilder<LeaderboardEntryViewData::Style>& t);

// The button that selects a ranking.
struct LeaderboardTypeToggleViewData final : ISelectableView {
  Property<engine::LocalizedString> Name;
  Property<bool> Selected;

  void SetSelected(bool value) override { Selected.OnNext(value); }
};

struct LeaderboardViewData {
  Property<std::optional<items::LeaderboardType>> SelectLeaderboardType;
  Property<engine::LocalizedString> SelectedLeaderboardTypeName;
  Property<bool> Loading;
  Property<bool> NothingInLeaderboards;
  // The number of the selected row, where 0 is the first. Empty means that no row of the list is
  // selected, and the controller then turns to the player's own row.
  Property<std::optional<int32_t>> SelectedEntry;
  Property<Unit> ScrollToTop;
  Property<Unit> ShowInfo;
  // Stands outside Entries, so the list's selection does not reach it. The controller sets its
  // selected state by hand.
  LeaderboardEntryViewData OwnEntry;
  // Each type serves as its own id, so the settings should list a type once.
  ListViewData<items::LeaderboardType, items::LeaderboardType, LeaderboardTypeToggleViewData> LeaderboardToggles{
      [](items::LeaderboardType type) { return type; }};
  ListViewData<int32_t, items::LeaderboardTopProjection, LeaderboardEntryViewData> Entries;
};

class LeaderboardEntryView final : public BoundView<LeaderboardEntryViewData> {
 public:
  ENGINE_TYPE(LeaderboardEntryView)

 private:
  void Initialize(LeaderboardEntryViewData& viewData) override;
  void Cleanup(LeaderboardEntryViewData& viewData) override;

  TextBinding _place;
  TextBinding _name;
  TextBinding _score;
  ButtonBinding _select;
  // Takes the finished style, so the view need not know how the flags combine.
  UiStyleBinding<LeaderboardEntryViewData::Style> _panelStyle;
};

class LeaderboardToggleView final : public BoundView<LeaderboardTypeToggleViewData> {
 public:
  ENGINE_TYPE(LeaderboardToggleView)

 private:
  void Initialize(LeaderboardTypeToggleViewData& viewData) override;
  void Cleanup(LeaderboardTypeToggleViewData& viewData) override;

  LocalizedTextBinding _name;
  UiStyleBinding<bool> _selected;
  ButtonBinding _select;
};

class LeaderboardView final : public BoundView<LeaderboardViewData> {
 public:
  ENGINE_TYPE(LeaderboardView)

 private:
  void Initialize(LeaderboardViewData& viewData) override;
  void Cleanup(LeaderboardViewData& viewData) override;

  LocalizedTextBinding _selectedTypeName;
  GenericListView _typeToggles;
  RecyclableListController _entriesList;
  BaseViewBinding _loading;
  // The same view class as for the rows of the list, bound to OwnEntry.
  engine::Ref<LeaderboardEntryView> _ownEntry;
  ResetScrollBinding<> _resetScroll;
  ButtonBinding _infoButton;
  SwitcherBinding<> _noEntriesSwitcher;  // the normal state tells that there are no entries
};

}  // namespace ui
