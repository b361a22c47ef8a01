/*
 * Turns a quest objective into the text, style, picture and item cells of one row. Injection and
 * the InitializeFrom overload with the click handler come first; the overload with the objective
 * may then run again for each objective to show. That second overload resets the row to no
 * buttons, no callbacks and no items, so the owner sets these up after it. The state it stores
 * early decides whether the picture may appear, and the objective it stores by pointer is read
 * again when the picture is clicked.
 */
#include "ui/quests/QuestObjectiveController.h"

#include "battle/client/loading/SceneManager.h"
#include "battle/client/photostudio/IPhotoStudio.h"
#include "battle/client/services/AnalyticManager.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "items/model/Item.h"
#include "meta/quests/objectives/QuestObjective.h"
#include "ui/controllers/AssetImageController.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/ImageInformationController.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/framework/QuestTexts.h"
#include "ui/framework/style/ToggleView.h"

namespace ui {

void Describe(engine::TypeBuilder<QuestObjectiveController::ObjectiveState>& t) {
  using ObjectiveState = QuestObjectiveController::ObjectiveState;
  t.Value("Normal", ObjectiveState::Normal).Value("Hidden", ObjectiveState::Hidden);
  t.Value("Complete", ObjectiveState::Complete);
}

// Registers the parts that this class uses but doesn't create, such as labels, buttons and roots.
// Members that the methods fill at run time, such as _itemViews and _questObjective, stay
// unregistered.
void QuestObjectiveController::Describe(engine::TypeBuilder<QuestObjectiveController>& t) {
  using Self = QuestObjectiveController;
  t.Base<BaseView>().Implements<engine::IInjectable>();
  t.Field("_objectiveWithProgressString", &Self::_objectiveWithProgressString);
  t.Field("_objectiveText", &Self::_objectiveText);
  t.Field("_objectiveCompleteToggle", &Self::_objectiveCompleteToggle);
  t.Field("_buttonsRoot", &Self::_buttonsRoot);
  t.Field("_sendItemsButton", &Self::_sendItemsButton);
  t.Field("_takeItemsButton", &Self::_takeItemsButton);
  t.Field("_objectiveIconButton", &Self::_objectiveIconButton);
  t.Field("_sendButtonGuideline", &Self::_sendButtonGuideline);
  t.Field("_objectiveIconRoot", &Self::_objectiveIconRoot);
  t.Field("_objectiveIcon", &Self::_objectiveIcon);
  t.Field("_objectiveIconLayoutElement", &Self::_objectiveIconLayoutElement);
  t.Field("_itemsRoot", &Self::_itemsRoot);
  t.Field("_itemsIconsRoot", &Self::_itemsIconsRoot);
  t.Field("_itemViewPool", &Self::_itemViewPool);
  t.Field("_uiStyleGroupConfig", &Self::_uiStyleGroupConfig);
}

void QuestObjectiveController::OnCreate() {
  // The handler is added once and looks up _sendItemsClickCallback at the time of the click, so a
  // new callback needs no new registration.
  _sendItemsButton->OnClick().Add(this, [this] {
    // Calls a copy: if the callback shows another objective in this row, the field is emptied
    // during the call, and without the copy the running function would be destroyed. An empty
    // callback makes the click do nothing.
    if (const auto callback = _sendItemsClickCallback) callback();
  });
  _objectiveIconButton->OnClick().Add(this, [this] { OnObjectiveIconClick(); });
}

void QuestObjectiveController::InjectFrom(engine::Scope& scope) {
  // These pointers are used without a null check later, so this has to run before an objective is
  // shown, an item is added or the picture is clicked.
  scope.Get(_photoStudioManager, _analyticManager, _sceneManager, _imageInformationController, _localizationHelper);
}

void QuestObjectiveController::InitializeFrom(ItemView::IClickEventsHandler& itemViewClickEventsHandler,
                                              HasItemChecker hasItemChecker) {
  // Keeps only the address, so the handler has to outlive its use here. AddItemView passes it on
  // to each cell, which means that cells added before this call would get null.
  _itemViewClickEventsHandler = &itemViewClickEventsHandler;
  _hasItemChecker = std::move(hasItemChecker);
  // The picture's width depends on the sprite's proportions, which are known only after loading.
  // The callback has to be in place before SetImage starts a load.
  _objectiveIcon->SetLoadSpriteCallback([this](const engine::AssetRef<engine::Sprite>& sprite) {
    if (sprite) OnObjectiveSpriteLoaded(*sprite);
  });
}

// --- The objective

void QuestObjectiveController::InitializeFrom(const meta::QuestObjective& questObjective, bool isHidden,
                                              bool showAsCompleted, std::string questAlias,
                                              const core::UniqueId& questId) {
  _questObjective = &questObjective;
  _questAlias = std::move(questAlias);
  _questId = questId;
  const bool isDone = showAsCompleted || questObjective.IsCompleted();
  // Completion wins over hiding: with both isHidden and showAsCompleted set, the row is Complete.
  // This has to precede SetImage, which reads the stored state.
  SetObjectiveState(isDone ? ObjectiveState::Complete : isHidden ? ObjectiveState::Hidden : ObjectiveState::Normal);
  // A reused row must not offer the previous objective's actions, so both buttons are hidden and
  // their callbacks emptied.
  SetSendItemsButtonVisible(false);
  SetSendItemsButtonClickCallback({});
  SetTakeItemsButtonVisible(false);
  SetTakeItemsButtonClickCallback({});
  const meta::QuestObjective::ReadonlyData& data = *questObjective.Data;
  SetImage(data.SpriteAtlasName, data.SpriteName);
  ClearItems();

  const int64_t target = questObjective.TargetProgress();
  // A row shown as completed displays full progress even if the objective itself lags behind: with
  // 3 of 5 and showAsCompleted, the text gets 5 of 5.
  const int64_t progress = isDone ? target : questObjective.Progress();
  engine::LocalizedString description;
  core::LocalizationUtils::CopyFrom(description, data.LocalizedDescription);
  engine::LocalizedString text = _objectiveWithProgressString;
  // An objective may bring its own format, which then replaces the row's common one.
  if (data.OverrideDescriptionFormat) core::LocalizationUtils::CopyFrom(text, data.DescriptionFormat);
  // Both strings get the progress values, since either may refer to them. The description is
  // completed first and only then inserted into the format as the value of "description".
  for (engine::LocalizedString* each : {&description, &text})
    QuestUtils::LocalizeObjective(*each, &questObjective, *_localizationHelper, progress, target);
  LocalizationHelper::ApplyOrAddValue(text, "description", description);
  _objectiveText->SetString(text);
}

void QuestObjectiveController::SetObjectiveState(ObjectiveState state) {
  // Has to be stored before the toggle is set, because IsCompletedState() reads it.
  _currentState = state;
  _uiStyleGroupConfig.SetValue(state);
  _objectiveCompleteToggle->SetOn(IsCompletedState());
}

// --- Picture of the objective

void QuestObjectiveController::SetImage(const std::string& atlasName, const std::string& spriteName) const {
  // Hidden and completed rows show no picture, even if the objective has one. In that case no load
  // is started either.
  const bool isVisible = _currentState == ObjectiveState::Normal && !spriteName.empty();
  _objectiveIconRoot->SetVisible(isVisible);
  if (isVisible) _objectiveIcon->InitializeFrom(atlasName, spriteName);
}

void QuestObjectiveController::OnObjectiveSpriteLoaded(const engine::Sprite& sprite) const {
  engine::LayoutElement* element = _objectiveIconLayoutElement.Get();
  const engine::Rect& size = sprite.PixelRect();
  // Without positive heights there is no usable ratio, so the width stays as it was.
  if (!element || size.height <= 0 || element->Preferred(engine::Axis::Y) <= 0) return;
  // Scales the width like the height: a sprite of 200 x 100 with a preferred height of 50 gives a
  // ratio of 2 and a preferred width of 100.
  const float ratio = size.height / element->Preferred(engine::Axis::Y);
  element->SetPreferred(engine::Axis::X, size.width / ratio);
}

void QuestObjectiveController::OnObjectiveIconClick() const {
  // Until the first objective is set, a click has nothing to show or to report.
  if (!_questObjective) return;
  const meta::QuestObjective::ReadonlyData& data = *_questObjective->Data;
  engine::LocalizedString description;
  core::LocalizationUtils::CopyFrom(description, data.SpriteLocalizedDescription);
  _imageInformationController->ShowFrom(
      ImageInformationController::Configuration::Create(description, data.SpriteName, data.SpriteAtlasName));
  _analyticManager->QuestIconClicked(_questAlias, _questId, _sceneManager->CurrentSceneName());
}

// --- Buttons

void QuestObjectiveController::ShowButtonsRoot(bool visible) const {
  _buttonsRoot->SetActive(visible);
}

void QuestObjectiveController::SetSendItemsButtonVisible(bool visible) const {
  _sendItemsButton->SetVisible(visible);
}

void QuestObjectiveController::SetSendItemsButtonStyle(UiStyle style) const {
  _sendItemsButton->SetStyle(style);
}

void QuestObjectiveController::SetSendButtonGuidelineVisible(bool visible) const {
  _sendButtonGuideline->SetVisible(visible);
}

void QuestObjectiveController::SetTakeItemsButtonVisible(bool visible) const {
  _takeItemsButton->SetVisible(visible);
}

void QuestObjectiveController::SetTakeItemsButtonStyle(UiStyle style) const {
  _takeItemsButton->SetStyle(style);
}

void QuestObjectiveController::SetTakeItemsButtonClickCallback(std::function<engine::Task<>()> callback) const {
  // Goes straight to the button, whereas the callback for sending is stored in this class.
  _takeItemsButton->SetAsyncOnClickHandler(std::move(callback));
}

// --- Items

void QuestObjectiveController::AddItemView(const items::Item& item, items::ItemStatusId statuses,
                                           std::optional<int32_t> quantity) {
  auto& itemView = _itemViewPool.Instantiate<ItemView>(*_itemsIconsRoot);
  itemView.ClickEventsHandler = _itemViewClickEventsHandler;
  itemView.InitializeFrom(&item, true, false);
  itemView.HideLevelArmor();
  // Without a quantity the cell still gets 1, but the next line hides the number.
  itemView.SetQuantity(quantity.value_or(1), false);
  itemView.SetQuantityVisible(quantity.has_value());
  itemView.SetStatusMark(statuses);
  itemView.SetVisible(true);
  _photoStudioManager->SetItemIcon(&item, itemView, true);
  // SetItemsVisible and ClearItems reach the cells only through this list.
  _itemViews.emplace_back(&itemView);
  // Each added item hides the whole block again, so call SetItemsRootVisible(true) after the last
  // one.
  SetItemsRootVisible(false);
}

void QuestObjectiveController::SetItemsVisible(bool visible) {
  using enum ItemView::Highlighting;
  for (const engine::Ref<ItemView>& each : _itemViews) {
    ItemView& itemView = *each;
    // Hiding resets each outline to Normal, as does a missing checker. The checker is asked only
    // during this call, so outlines follow later changes of the player's items only when it is
    // called again.
    const bool hasItem = visible && _hasItemChecker && _hasItemChecker(itemView.ItemTemplateId());
    itemView.SetOutlineHighlighting(hasItem ? Available : Normal);
  }
  _itemsIconsRoot->SetActive(visible);
}

void QuestObjectiveController::SetItemsRootVisible(bool visible) const {
  _itemsRoot->SetActive(visible);
}

void QuestObjectiveController::ClearItems() {
  while (!_itemViews.empty()) {
    // A reference whose view no longer exists yields null; it is just dropped from the list, with
    // nothing to give back to the pool.
    if (ItemView* itemView = _itemViews.back().Get()) _itemViewPool.Destroy(itemView->Object());
    _itemViews.pop_back();
  }
  SetItemsRootVisible(false);
}

}  // namespace ui
