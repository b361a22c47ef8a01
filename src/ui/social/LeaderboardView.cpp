/*
 * Connects the widgets of the ranking screen, its rows and its toggles to their view data. Each
 * view binds its widgets in Initialize and releases the same ones in Cleanup, so a binding added
 * to one method belongs in the other too. The views hold no logic: texts and states come from the
 * properties, and clicks go back through the bound commands to whoever subscribed to them.
 */
#include "ui/social/LeaderboardView.h"

#include "engine/types/TypeBuilder.h"
#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

// Gives the styles the names under which they are registered. A new style needs a line here as
// well.
void Describe(engine::TypeBuilder<LeaderboardEntryViewData::Style>& t) {
  t.Value("Default", LeaderboardEntryViewData::Style::Default);
  t.Value("Selected", LeaderboardEntryViewData::Style::Selected);
  t.Value("Own", LeaderboardEntryViewData::Style::Own);
}

void LeaderboardEntryView::Describe(engine::TypeBuilder<LeaderboardEntryView>& t) {
  t.Base<BaseView>();
  t.Field("_place", &LeaderboardEntryView::_place);
  t.Field("_name", &LeaderboardEntryView::_name);
  t.Field("_score", &LeaderboardEntryView::_score);
  t.Field("_select", &LeaderboardEntryView::_select);
  t.Field("_panelStyle", &LeaderboardEntryView::_panelStyle);
}

void LeaderboardEntryView::Initialize(LeaderboardEntryViewData& viewData) {
  _place.Bind(viewData.Place);
  _name.Bind(viewData.Name);
  _score.Bind(viewData.Score);
  // The command carries no row data. Which row was clicked follows from the view data that owns
  // the command.
  _select.Bind(viewData.SelectCommand);
  _panelStyle.Bind(viewData.PanelStyle);
}

// Needs no view data, since the bindings are released on the widgets' side.
void LeaderboardEntryView::Cleanup(LeaderboardEntryViewData&) {
  _place.Clear();
  _name.Clear();
  _score.Clear();
  _select.Clear();
  _panelStyle.Clear();
}

void LeaderboardToggleView::Describe(engine::TypeBuilder<LeaderboardToggleView>& t) {
  t.Base<BaseView>();
  t.Field("_name", &LeaderboardToggleView::_name);
  t.Field("_selected", &LeaderboardToggleView::_selected);
  t.Field("_select", &LeaderboardToggleView::_select);
}

void LeaderboardToggleView::Initialize(LeaderboardTypeToggleViewData& viewData) {
  _name.Bind(viewData.Name);
  // Here the selection is bound directly, while a row gets it as part of its PanelStyle.
  _selected.Bind(viewData.Selected);
  _select.Bind(viewData.SelectCommand);
}

void LeaderboardToggleView::Cleanup(LeaderboardTypeToggleViewData&) {
  _name.Clear();
  _selected.Clear();
  _select.Clear();
}

void LeaderboardView::Describe(engine::TypeBuilder<LeaderboardView>& t) {
  t.Base<BaseView>();
  t.Field("_selectedTypeName", &LeaderboardView::_selectedTypeName);
  t.Field("_typeToggles", &LeaderboardView::_typeToggles);
  t.Field("_entriesList", &LeaderboardView::_entriesList);
  t.Field("_loading", &LeaderboardView::_loading);
  t.Field("_ownEntry", &LeaderboardView::_ownEntry);
  t.Field("_resetScroll", &LeaderboardView::_resetScroll);
  t.Field("_infoButton", &LeaderboardView::_infoButton);
  t.Field("_noEntriesSwitcher", &LeaderboardView::_noEntriesSwitcher);
}

void LeaderboardView::Initialize(LeaderboardViewData& viewData) {
  _selectedTypeName.Bind(viewData.SelectedLeaderboardTypeName);
  // Binds the map of the list rather than a copy of its rows, so the controller can fill the list
  // after the view is bound.
  _typeToggles.Bind(viewData.LeaderboardToggles.Map().AsIndexed());
  _entriesList.Bind(viewData.Entries.Map().AsIndexed());
  _loading.Bind(viewData.Loading);
  // The own row is a complete LeaderboardEntryView with its own Initialize, not a single widget.
  // It is used without a null check and has to be assigned.
  _ownEntry->Bind(viewData.OwnEntry);
  _resetScroll.Bind(viewData.ScrollToTop);
  _infoButton.Bind(viewData.ShowInfo);
  _noEntriesSwitcher.Bind(viewData.NothingInLeaderboards);
}

void LeaderboardView::Cleanup(LeaderboardViewData&) {
  _selectedTypeName.Clear();
  _typeToggles.Clear();
  _entriesList.Clear();
  _loading.Clear();
  // Releases the nested row's bindings, which point into the same view data as the others.
  _ownEntry->Clear();
  _resetScroll.Clear();
  _infoButton.Clear();
  _noEntriesSwitcher.Clear();
}

}  // namespace ui
