/*
 * Shows one item with its icon, texts and size, and switches the marks, covers and highlightings
 * laid over it. InitializeFrom is the main entry: an item goes through ShowItem, null empties the
 * ids, and both ways end with the same reset of marks. Most widgets are optional, and small
 * helpers skip those that a layout lacks. The flags _unavailable, _inspected, _isBrokenOrNotReady
 * and _busy meet in UpdateDim, which has to run after a change to one of them. Later steps
 * overwrite labels and styles set by earlier ones, so the order of calls matters.
 */
#include "ui/items/views/item/ItemView.h"

#include <algorithm>
#include <cmath>

#include "battle/client/localization/CurrencyTexts.h"
#include "battle/stage/sound/PlaySoundEvent.h"
#include "core/config/ConfigVarManager.h"
#include "core/locale/LocalizationUtils.h"
#include "core/time/DateTimeUtils.h"
#include "engine/base/Numeric.h"
#include "engine/base/TextFormat.h"
#include "engine/ui/Label.h"
#include "items/components/AuthenticatorChipComponent.h"
#include "items/components/BodyComponents.h"
#include "items/components/CartridgeComponent.h"
#include "items/components/ConditionComponent.h"
#include "items/components/DescriptiveComponents.h"
#include "items/components/DissectableComponent.h"
#include "items/components/EconomicComponents.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/UsageComponents.h"
#include "items/components/WeaponComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/model/BaseComponent.h"
#include "items/model/ItemUtils.h"
#include "items/model/StatusesComponent.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/controllers/progress/CountdownWithProgressController.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/framework/animation/BusyIndicatorView.h"
#include "ui/framework/layout/ImageRotation.h"
#include "ui/framework/style/Switchers.h"
#include "ui/items/views/containers/VisualGridView.h"
#include "ui/items/views/equipment/LevelArmorView.h"
#include "ui/items/views/item/ItemViewVisualExtensions.h"
#include "ui/items/views/item/LevelCartridgeView.h"

namespace ui {

using battle::ItemAttributeViewState;
using engine::LocalizedString;

namespace {

// RegisterConfigVars passes both to the manager. SetSizeVisualGrid uses them unchecked, so the
// registration must come before an item is shown in a view with a size grid.
core::ConfigVar* _minGridSize;
core::ConfigVar* _maxGridSize;

void SetActive(const engine::Ref<engine::SceneObject>& element, bool active) {
  if (element) element->SetActive(active);
}

void SetHighlighting(const engine::Ref<HighlightingView>& view, HighlightingView::Highlighting highlighting) {
  if (view) view->SetHighlighting(highlighting);
}

void SetShown(const engine::Ref<engine::Label>& label, bool visible) {
  if (label) label->SetEnabled(visible);
}
void Show(const engine::Ref<engine::Label>& label, std::string text) {
  engine::SetText(label, std::move(text));
  SetShown(label, true);
}

// Switches the Label found from the text, not the LocalizedText itself, whose own enabled state
// tells localized strings from plain ones. The Label must exist, because the result of Find is
// used unchecked.
void SetShown(const engine::Ref<engine::LocalizedText>& text, bool visible) {
  if (text) text->Find<engine::Label>()->SetEnabled(visible);
}
void Show(const engine::Ref<engine::LocalizedText>& text, const LocalizedString& string) {
  if (!text) return;
  text->SetString(string);
  // The overload for plain strings turns this component off, so it has to be turned on again when
  // the view is reused.
  text->SetEnabled(true);
  SetShown(text, true);
}
// Shows a text that is the same in all languages.
void Show(const engine::Ref<engine::LocalizedText>& text, std::string string) {
  if (!text) return;
  // The plain string goes straight to the Label while the localizing component is off; the
  // overload above turns it on again.
  text->SetEnabled(false);
  text->Find<engine::Label>()->SetText(std::move(string));
  SetShown(text, true);
}

std::string Colored(const std::string& text, const engine::Color& color) {
  const engine::Color32 c = engine::ToColor32(color);
  // Two digits each for red, green and blue and the closing zero make 7 characters; alpha is left
  // out. Pure red gives FF0000.
  char hex[7];
  std::snprintf(hex, sizeof hex, "%02X%02X%02X", c.r, c.g, c.b);
  return engine::Format("<color=#{0}>{1}</color>", hex, text);
}

// The comparison is strict: 25 percent of 30 is 7.5, so 7 is low and 8 is not. With a maximum of
// 0, a quantity of 0 is not low.
bool IsLow(int32_t quantity, int32_t maxQuantity, int32_t percent) {
  return static_cast<float>(percent) / 100 * static_cast<float>(maxQuantity) > static_cast<float>(quantity);
}

// A negative quantity stands for an unlimited one; 0 is shown as a number.
std::string CountText(int32_t quantity) {
  return quantity < 0 ? "∞" : std::to_string(quantity);
}

}  // namespace

void Describe(engine::TypeBuilder<ItemView::State>& t) {
  using State = ItemView::State;
  t.Value("Normal", State::Normal).Value("Unusable", State::Unusable).Value("NotInspected", State::NotInspected);
}

void ItemView::Describe(engine::TypeBuilder<ItemView>& t) {
  t.Base<BaseView>().Implements<engine::IPointerHandler>().Mark(engine::Steps::kUpdate);
  t.Field("_itemViewSettings", &ItemView::_itemViewSettings);
  t.Field("_sizeOverride", &ItemView::_sizeOverride);
  t.Field("_anchorsOverride", &ItemView::_anchorsOverride);
  t.Field("_defaultCellSize", &ItemView::_defaultCellSize);
  t.Field("_defaultSpacing", &ItemView::_defaultSpacing);
  t.Field("_style", &ItemView::_style);
  t.Field("_rarityStyle", &ItemView::_rarityStyle);
  t.Field("_categoryStyleController", &ItemView::_categoryStyleController);
  t.Field("_dimTint", &ItemView::_dimTint);
  t.Field("_normalTint", &ItemView::_normalTint);

  t.Field("_nameLabel", &ItemView::_nameLabel);
  t.Field("_shortNameLabel", &ItemView::_shortNameLabel);
  t.Field("_descriptionLabel", &ItemView::_descriptionLabel);
  t.Field("_caliberLabel", &ItemView::_caliberLabel);
  t.Field("_categoryLabel", &ItemView::_categoryLabel);
  t.Field("_quantityLabel", &ItemView::_quantityLabel);
  t.Field("_goodsQuantityLabel", &ItemView::_goodsQuantityLabel);
  t.Field("_priceLabel", &ItemView::_priceLabel);
  t.Field("_dissectsCountLabel", &ItemView::_dissectsCountLabel);
  t.Field("_dissectionCostLabel", &ItemView::_dissectionCostLabel);
  t.Field("_massLabel", &ItemView::_massLabel);
  t.Field("_massInfoRoot", &ItemView::_massInfoRoot);
  t.Field("_hideSpecialInformation", &ItemView::_hideSpecialInformation);
  t.Field("_autoExpandInfo", &ItemView::_autoExpandInfo);
  t.Field("_showDurabilityForBodyPart", &ItemView::_showDurabilityForBodyPart);
  t.Field("_hideDurability", &ItemView::_hideDurability);
  t.Field("_hideMaxDurability", &ItemView::_hideMaxDurability);
  t.Field("_hideAmmoQuantity", &ItemView::_hideAmmoQuantity);
  t.Field("_hideMaxAmmoQuantity", &ItemView::_hideMaxAmmoQuantity);
  t.Field("_hideStackableQuantity", &ItemView::_hideStackableQuantity);
  t.Field("_showQuantityIfOne", &ItemView::_showQuantityIfOne);

  t.Field("_sizeVisualGrid", &ItemView::_sizeVisualGrid);
  t.Field("_sizeText", &ItemView::_sizeText);
  t.Field("_showSizeAsTextAfterSize", &ItemView::_showSizeAsTextAfterSize);
  t.Field("_itemIcon", &ItemView::_itemIcon);
  t.Field("_itemIconRotation", &ItemView::_itemIconRotation);
  t.Field("_busyIndicator", &ItemView::_busyIndicator);
  t.Field("_mintMark", &ItemView::_mintMark);
  t.Field("_levelArmorView", &ItemView::_levelArmorView);
  t.Field("_levelCartridgeView", &ItemView::_levelCartridgeView);
  t.Field("_conditionBackgroundSwitcher", &ItemView::_conditionBackgroundSwitcher);
  t.Field("_conditions", &ItemView::_conditions);

  t.Field("_selectedOverlay", &ItemView::_selectedOverlay);
  t.Field("_dimDragOverlay", &ItemView::_dimDragOverlay);
  t.Field("_dimOverlay", &ItemView::_dimOverlay);
  t.Field("_noSpaceMark", &ItemView::_noSpaceMark);
  t.Field("_linkMark", &ItemView::_linkMark);
  t.Field("_guidelineView", &ItemView::_guidelineView);
  t.Field("_notInspectedOverlay", &ItemView::_notInspectedOverlay);
  t.Field("_lockedView", &ItemView::_lockedView);
  t.Field("_continuousOperationInProgressView", &ItemView::_continuousOperationInProgressView);
  t.Field("_continuousOperationCountdownController", &ItemView::_continuousOperationCountdownController);
  t.Field("_shoppingHighlighting", &ItemView::_shoppingHighlighting);
  t.Field("_outlineHighlightingView", &ItemView::_outlineHighlightingView);
  t.Field("_overlayHighlightingView", &ItemView::_overlayHighlightingView);
  t.Field("_clickSoundEvent", &ItemView::_clickSoundEvent);
  t.Field("_beginDragSoundEvent", &ItemView::_beginDragSoundEvent);
  t.Field("_dropSoundEvent", &ItemView::_dropSoundEvent);
}

void ItemView::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_minGridSize, {"ui.item_view_min_grid_size", "4", "Minimal grid for visualize item size"});
  vars.RegisterConfigVar(_maxGridSize, {"ui.item_view_max_grid_size", "7", "Maximal grid for visualize item size"});
  RegisterInputConfigVars(vars);
}

// --- Showing an item

void ItemView::InitializeFrom(const items::Item* item, bool setupSize, bool enableClickInteraction) {
  if (item) {
    ShowItem(*item, setupSize);
  } else {
    _itemId = _itemTemplateId = {};
    SetQuantityVisible(false);
    // An empty view counts as inspected, which takes away the cover of an uninspected item shown
    // before.
    SetIsInspected(true);
    SetShoppingHighlighting(Highlighting::Normal);
  }
  // Must follow ShowItem: for a broken item it replaces the category text and style that
  // SetCategory has just written.
  SetCondition(item);
  // These marks depend on what is being done with the view, so a reused view starts without them
  // and callers set them again afterwards. The locked view and the outline and overlay
  // highlightings are not in this list.
  SetLinkMark(false);
  SetNoSpaceMark(false);
  SetDimOverlay(false);
  SetDragHighlighting(false);
  SetSelected(false);
  SetBusyIndicatorVisible(false);
  SetGuidelineVisible(false);
  SetRotated(item && item->IsRotated());
  SetInteractionUsing(enableClickInteraction);
  // Compares the operation with _itemId, so the ids must be set by now. It also sets _busy, which
  // UpdateDim reads below.
  SetContinuousOperationInProgress(item);
  // Hides labels that the steps above have turned on, so it can't run before them.
  if (item && _hideSpecialInformation) HideSpecialInformation(*item);
  // SetUsable and SetContinuousOperationInProgress change their flags without repainting the icon,
  // so the final tint is chosen here.
  UpdateDim();
}

void ItemView::ShowItem(const items::Item& item, bool setupSize) {
  // An item must have a BaseComponent, since the pointer is used unchecked here and in
  // SetDescription.
  const auto& base = *item.GetComponent<items::BaseComponent>();
  _itemId = item.Id();
  _itemTemplateId = item.TemplateId();
  // SetNoSpaceMark filters later requests by this flag, so the mark stays off for an item whose
  // Container() is a SlotItemsContainer. The cast also gives null for a null pointer, which is why
  // IsContainer has to be tested as well.
  _showNoSpaceMark = item.IsContainer() && !dynamic_cast<const items::SlotItemsContainer*>(item.Container());

  SetName(core::LocalizationUtils::CreateLocalizedString(base.LocalizedName()));
  SetShortName(core::LocalizationUtils::CreateLocalizedString(base.LocalizedShortName()));
  // Must follow SetShortName, because for a chip with a nickname it puts the nickname into the
  // short name label.
  SetDescription(item);
  const auto* statuses = item.GetComponent<items::StatusesComponent>();
  SetStatusMark(statuses ? statuses->CompositeStatuses() : items::ItemStatusId::None);
  const bool isThing =
      item.HasComponent<items::IsPickableComponent>() && !item.HasComponent<items::PhantomItemComponent>();
  SetMass(item, isThing);
  SetLevelCartridge(item);
  SetLevelArmor(item);
  SetQuantityFromItem(item);
  SetCaliberType(item);
  SetDissectable(item);
  SetCategory(item);

  // The size is stored even if the view isn't resized, because SetSizeVisualGrid and a later
  // SetCellSize read it.
  _size = item.SizeWithRotation();
  if (setupSize) SetSize(_size.Width, _size.Height);
  SetSizeVisualGrid(isThing);
  SetIsInspected(items::ItemUtils::IsInspected(item, nullptr));
  // Runs after SetIsInspected, so an item that is both uninspected and broken ends with the
  // Unusable style.
  SetUsable(item);
  SetOffer(item);
}

// Drops the ids and the handlers but touches no widget: the view keeps its last look until it is
// initialized again.
void ItemView::Clear() {
  _itemId = _itemTemplateId = {};
  EventsHandler = nullptr;
  ClickEventsHandler = nullptr;
}

void ItemView::SetDescription(const items::Item& item) {
  LocalizedString description =
      core::LocalizationUtils::CreateLocalizedString(item.GetComponent<items::BaseComponent>()->LocalizedDescription());
  if (const auto* chip = item.GetComponent<items::AuthenticatorChipComponent>()) {
    const std::string nickname = chip->Nickname ? LocalizedReferenceUtils::GetNicknameAsString(*chip->Nickname) : "";
    // Both arguments are passed for a chip in any case. An empty string stands for a missing
    // nickname or an invalid level, so no placeholder is left without its argument.
    description.SetArguments({nickname, chip->IsAccountLevelValid() ? std::to_string(chip->AccountLevel) : ""});
    if (chip->Nickname) SetShortName(nickname);
  }
  SetDescription(description);
}

void ItemView::SetMass(const items::Item& item, bool isVisible) {
  SetActive(_massInfoRoot, isVisible);
  // A hidden weight isn't calculated. The format keeps up to three decimals: 1.5 stays as it is,
  // and 1.2346 becomes 1.235.
  if (isVisible) engine::SetText(_massLabel, engine::Format("{0:0.###}", items::ItemUtils::CalculateWeight(item)));
}

// Each case either writes a new text or hides the label, so the quantity of the item shown before
// can't remain. There is no default: a type added to the enum without a case here would leave the
// label as it was.
void ItemView::SetQuantityFromItem(const items::Item& item) {
  const DisplayedQuantity shown = ItemViewVisualExtensions::GetDisplayedQuantity(&item);
  switch (shown.Type) {
    case ItemQuantityType::None:
      return SetQuantityVisible(false);
    case ItemQuantityType::FirearmAmmo:
      if (_hideAmmoQuantity) return SetQuantityVisible(false);
      return SetAmmoQuantity(shown.Quantity, shown.MaxQuantity);
    case ItemQuantityType::StackAmount:
      if (_hideStackableQuantity) return SetQuantityVisible(false);
      return SetQuantity(shown.Quantity, false);
    case ItemQuantityType::Durability:
      // _hideDurability isn't tested here but in SetDurabilityQuantity, so that direct callers
      // obey it too.
      return SetDurabilityQuantity(shown.Quantity, shown.MaxQuantity, !_hideMaxDurability);
    case ItemQuantityType::BodyPartHealth:
      if (!_showDurabilityForBodyPart) return SetQuantityVisible(false);
      return SetQuantity(shown.Quantity, shown.MaxQuantity, false, true);
    case ItemQuantityType::AuthenticatorChipLevel:
      // The last argument turns the maximum off, so the 0 before it is not shown.
      return SetQuantity(shown.Quantity, 0, false, false);
  }
}

void ItemView::SetCaliberType(const items::Item& item) {
  const auto* firearm = item.GetComponent<items::FirearmComponent>();
  const auto* magazine = item.GetComponent<items::MagazineComponent>();
  // A firearm's caliber goes before a magazine's. 0 means that there is none and hides the label.
  const int32_t caliber = firearm ? firearm->CaliberType() : magazine ? magazine->CaliberType() : 0;
  if (caliber == 0) return SetShown(_caliberLabel, false);
  // The key is the prefix with the number appended, so a caliber of 5 needs an entry that ends in
  // 5 in the localization table.
  Show(_caliberLabel, LocalizedString(_itemViewSettings->LocalizationTable,
                                      _itemViewSettings->CaliberTypePrefix + std::to_string(caliber)));
}

void ItemView::SetDissectable(const items::Item& item) {
  if (!_dissectsCountLabel) return;
  const auto* dissectable = item.GetComponent<items::DissectableComponent>();
  // Parts are cut off a body. Once they lie on the ground, there is nothing left to cut.
  const bool canBeCut = dissectable && !item.HasComponent<items::BodyPartComponent>();
  if (!canBeCut) return SetShown(_dissectsCountLabel, false);
  Show(_dissectsCountLabel, ItemViewVisualExtensions::GetLocalizedDissectionStatus(*dissectable).Text());
}

void ItemView::SetCategory(const items::Item& item) {
  if (!item.HasComponent<items::CategoryComponent>() || !_categoryLabel) return;
  // Undoes the destroyed style that SetCondition may have left on the label for the item shown
  // before.
  _categoryStyleController.SetValue(ItemAttributeViewState::Normal);
  Show(_categoryLabel, _itemViewSettings->RarityAndCategoryOf(item));
}

void ItemView::SetCondition(const items::Item* item) {
  const auto* condition = item ? item->GetComponent<items::ConditionComponent>() : nullptr;
  if (MultiSwitcher* background = _conditionBackgroundSwitcher.Get()) {
    // No ConditionComponent turns the background off, which differs from a condition worn down to
    // 0: that one sets the state for false.
    if (condition)
      background->SetState(condition->Value() > 0);
    else
      background->Disable();
  }
  // Rounding up lets a started point count as a full pip: 2.3 gives 3.
  const auto roundUp = [](float value) { return static_cast<size_t>(engine::TruncToInt32(std::ceil(value))); };
  const size_t filled = condition ? roundUp(condition->Value()) : 0;
  // A value above the maximum isn't cut: 5 of 4 shows five pips.
  const size_t shown = condition ? std::max(filled, roundUp(condition->MaxValue())) : 0;
  for (size_t i = 0; i < _conditions.size(); ++i) {
    engine::Image& pip = *_conditions[i];
    // A pip's image marks a point that is left, while its object marks a point that could be
    // there. With 2.3 of 5, the first three pips are filled, the next two keep their object
    // without the image, and the others vanish.
    pip.SetEnabled(i < filled);
    pip.Object().SetActive(i < shown);
  }
  if (!condition || !condition->IsBroken() || !_categoryLabel) return;
  _categoryStyleController.SetValue(_itemViewSettings->DestroyedTextStyle);
  Show(_categoryLabel, _itemViewSettings->DestroyedText);
}

void ItemView::SetOffer(const items::Item& item) {
  const auto* commodity = item.GetComponent<items::CommodityComponent>();
  SetShown(_priceLabel, commodity != nullptr);
  // This is the commodity's price as it stands, while ItemInformationView multiplies it by the
  // quantity in the stack.
  if (commodity) SetPrice(battle::CurrencyTypeUtils::GetAsString(commodity->Price));
  // An item that isn't for sale gets Normal, which is kept apart from an offer that can't be
  // bought now.
  SetShoppingHighlighting(!commodity                 ? Highlighting::Normal
                          : commodity->IsAvailable() ? Highlighting::Available
                                                     : Highlighting::NotAvailable);
}

void ItemView::SetUsable(const items::Item& item) {
  // A firearm that lacks a required part is treated like a broken item, both for the style here
  // and for the dimmed icon. The test for a firearm comes first, so other items aren't asked about
  // parts.
  _isBrokenOrNotReady = item.IsBroken() || (item.HasComponent<items::FirearmComponent>() &&
                                            !items::EquipmentUtils::IsRequiredPartsEquipped(item));
  if (_isBrokenOrNotReady)
    _style.SetValue(State::Unusable);
  else
    _rarityStyle.SetValue(items::ItemUtils::GetRarity(item));
}

// Shows the progress of an operation on the item that it changes, not on the tool that it uses.
void ItemView::SetContinuousOperationInProgress(const items::Item* item) {
  // This is the address of the reference that the component returns. Null means no item, and an
  // empty object behind it means no operation, so both are tested below.
  const auto* operation = item ? &item->GetComponent<items::BaseComponent>()->ParticipateInOperation() : nullptr;
  // While the item's container is uninspected, the view doesn't reveal that an operation is
  // running.
  const bool isHidden = item && item->IsContainer() && !item->Container()->IsInspected();
  _busy = operation && *operation && (*operation)->MainItemId == _itemId && !isHidden;
  SetActive(_continuousOperationInProgressView, _busy);
  CountdownWithProgressController* countdown = _continuousOperationCountdownController.Get();
  // _busy is already set here, so the icon is dimmed even in a layout without a countdown.
  if (!_busy || !countdown) return;
  // The countdown gets the time left beside the full duration, so a view opened midway doesn't
  // start from the beginning. An operation of 10 seconds that ends in 6 passes 10 and 6.
  const engine::Duration left = (*operation)->GetEndDateTime() - core::DateTimeUtils::UtcNow();
  countdown->StartCountdown((*operation)->OperationDuration, static_cast<float>(left.Seconds()));
}

// The kinds are tested in order and the first match decides. Items of other kinds keep all that
// ShowItem has shown.
void ItemView::HideSpecialInformation(const items::Item& item) {
  if (item.HasComponent<items::FirearmComponent>() || item.HasComponent<items::MeleeWeaponComponent>()) {
    SetQuantityVisible(false);
    SetShown(_caliberLabel, false);
  } else if (item.HasComponent<items::CartridgeComponent>()) {
    SetShown(_shortNameLabel, true);
    // The short name takes the place of the full one, but a layout without a short name label
    // keeps the full name.
    SetShown(_nameLabel, !_shortNameLabel);
    SetShown(_caliberLabel, false);
  } else if (item.HasComponent<items::MagazineComponent>()) {
    SetShown(_caliberLabel, false);
  }
}

// --- Icon

void ItemView::SetItemIcon(const engine::AssetRef<engine::Sprite>& sprite) {
  engine::Image* icon = _itemIcon.Get();
  if (!icon) return;
  icon->SetSprite(sprite);
  icon->SetColor(sprite ? _normalTint : engine::Color(1, 0, 0, 1));  // red, so that a missing icon is noticed
  icon->SetEnabled(true);
  // SetColor has just painted over a dimmed tint, so the dimming is applied again.
  UpdateDim();
}

void ItemView::SetBusyIndicatorVisible(bool visible) {
  if (_busyIndicator) _busyIndicator->SetVisible(visible);
  // The indicator takes the place of the icon. A call with false therefore also turns the icon on,
  // even if the layout has no indicator.
  if (_itemIcon) _itemIcon->SetEnabled(!visible);
}

void ItemView::UpdateDim() {
  engine::Image* icon = _itemIcon.Get();
  if (!icon) return;
  // One reason is enough, so an item that is both busy and unavailable stays dim until both have
  // passed.
  const bool isDim = _unavailable || !_inspected || _isBrokenOrNotReady || _busy;
  // Without a sprite just the alpha changes, because a tint would replace the red that marks a
  // missing icon.
  if (icon->GetSprite())
    icon->SetColor(isDim ? _dimTint : _normalTint);
  else
    icon->SetAlpha(isDim ? 0.5f : 1);
}

void ItemView::SetRotated(bool rotated) {
  if (_itemIconRotation) _itemIconRotation->SetRotated(rotated);
}

// --- Size

void ItemView::SetCellSize(float cellSize, float spacing) {
  _defaultCellSize = cellSize;
  _defaultSpacing = spacing;
  // The stored size is used again, so the cells can be scaled without a new call with the item.
  SetSize(_size.Width, _size.Height);
}

void ItemView::SetSize(int32_t width, int32_t height, float cellSize, float spacing) {
  // Stored before the overrides are tested, so the cell count is right even when the layout keeps
  // its own anchors and size.
  _size = {width, height};
  auto& rect = static_cast<engine::RectTransform&>(GetTransform());
  const auto length = [&](int32_t cells) {
    // Spacing lies between cells and not around them: 3 cells of 50 with a spacing of 2 make 3 *
    // 50 + 2 * 2 = 154.
    return static_cast<float>(cells) * cellSize + static_cast<float>(cells - 1) * spacing;
  };
  if (!_anchorsOverride) rect.SetAnchors({0, 1});
  if (!_sizeOverride) rect.SetSizeDelta({length(width), length(height)});
}

void ItemView::SetSizeVisualGrid(bool sizeVisible) {
  VisualGridView* grid = _sizeVisualGrid.Get();
  if (!grid) return;
  grid->SetVisible(sizeVisible);
  // The text starts hidden, and just the branch for large sizes turns it on again.
  SetShown(_sizeText, false);
  if (!sizeVisible) return;

  // The grid is a square with the item's longer side, kept within the config limits. With 4 and 7,
  // a 2x1 item gets a side of 4, a 5x2 item 5 and a 9x3 item 7. std::clamp requires that the
  // minimum isn't above the maximum.
  int32_t side = std::clamp(std::max(_size.Width, _size.Height), _minGridSize->IntValue(), _maxGridSize->IntValue());
  // The clamped side is compared, so a threshold at or above the upper limit never leads to text.
  // A layout without the text widget always draws the diagram.
  const bool isText = _sizeText && side > _showSizeAsTextAfterSize;
  if (isText) {
    side = _showSizeAsTextAfterSize;
    Show(_sizeText, engine::Format("{0}x{1}", _size.Width, _size.Height));
  }
  // With a threshold of 5, a 6x2 item writes "6x2" and passes a side of 5 with a size of zero.
  grid->ShowItemSize(side, isText ? items::ItemSize::Zero : _size);
}

// --- Texts

void ItemView::SetName(const LocalizedString& name) {
  Show(_nameLabel, name);
}
void ItemView::SetShortName(const LocalizedString& name) {
  Show(_shortNameLabel, name);
}
void ItemView::SetShortName(std::string name) {
  Show(_shortNameLabel, std::move(name));
}
void ItemView::SetDescription(const LocalizedString& description) {
  Show(_descriptionLabel, description);
}
void ItemView::SetPrice(std::string price) {
  Show(_priceLabel, std::move(price));
}
void ItemView::SetDissectionCost(std::optional<int32_t> segments) {
  // No value hides the label, while a cost of 0 is still shown.
  if (!segments) return SetShown(_dissectionCostLabel, false);
  Show(_dissectionCostLabel, engine::Format(R"(<sprite="TextIcons" name="GrinderDisk_0" tint=1>{0})", *segments));
}

void ItemView::SetQuantity(int32_t quantity, int32_t maxQuantity, bool markWithNotEnoughColor, bool showMaxQuantity) {
  std::string text = std::to_string(quantity);
  // The color wraps just the quantity. The separator and the maximum are appended after it and
  // keep the label's own color.
  if (markWithNotEnoughColor) text = Colored(text, _itemViewSettings->NotEnoughResourceColor);
  if (showMaxQuantity) text += _itemViewSettings->QuantitySeparator + std::to_string(maxQuantity);
  Show(_quantityLabel, std::move(text));
}

void ItemView::SetQuantity(int32_t quantity, bool markWithNotEnoughColor) {
  const std::string text = CountText(quantity);
  Show(_quantityLabel, markWithNotEnoughColor ? Colored(text, _itemViewSettings->NotEnoughResourceColor) : text);
  // Show has turned the label on, so this has to come after it. A single piece needs no number
  // unless the layout asks for it.
  SetQuantityVisible(_showQuantityIfOne || quantity > 1);
}

void ItemView::SetAmmoQuantity(int32_t quantity, int32_t maxQuantity, std::optional<int32_t> availableQuantity) {
  const ItemViewSettingsAsset& settings = *_itemViewSettings;
  std::string text = std::to_string(quantity);
  // Low is measured against the maximum even if the text shows the available quantity instead.
  // With 5 of 30, a limit of 25 percent and 90 available, the 5 is colored and 90 follows it.
  if (IsLow(quantity, maxQuantity, settings.LowAmmoPercent)) text = Colored(text, settings.LowAmmoColor);
  if (!_hideMaxAmmoQuantity)
    text += (availableQuantity ? settings.SpareAmmoSeparator : settings.QuantitySeparator) +
            std::to_string(availableQuantity.value_or(maxQuantity));
  Show(_quantityLabel, std::move(text));
}

void ItemView::SetDurabilityQuantity(int32_t quantity, int32_t maxQuantity, bool showMaxQuantity) {
  // The label is hidden and not just left alone, since it may still show the quantity of another
  // item.
  if (_hideDurability) return SetQuantityVisible(false);
  const ItemViewSettingsAsset& settings = *_itemViewSettings;
  std::string text = std::to_string(quantity);
  if (IsLow(quantity, maxQuantity, settings.LowDurabilityPercent)) text = Colored(text, settings.LowDurabilityColor);
  if (showMaxQuantity) text += settings.QuantitySeparator + std::to_string(maxQuantity);
  Show(_quantityLabel, std::move(text));
}

void ItemView::SetGoodsQuantity(int32_t quantity, std::string_view suffix) {
  engine::SetText(_goodsQuantityLabel, CountText(quantity).append(suffix));
}
void ItemView::SetQuantityVisible(bool visible) {
  SetShown(_quantityLabel, visible);
}
void ItemView::SetGoodsQuantityVisible(bool visible) {
  if (_goodsQuantityLabel) _goodsQuantityLabel->Object().SetActive(visible);  // with its caption
}

// --- Marks and covers

void ItemView::SetStatusMark(items::ItemStatusId statuses) {
  // An equal value returns at once, so the mark's object shouldn't be switched elsewhere: it would
  // stay wrong until the statuses change.
  if (_statuses == statuses) return;
  _statuses = statuses;
  engine::Image* mark = _mintMark.Get();
  if (!mark) return;
  const std::optional<engine::Color> color = _itemViewSettings->GetStatusColor(statuses);
  if (color) mark->SetColor(*color);
  // A status without a color in the settings hides the mark, which then keeps its old color
  // unseen.
  mark->Object().SetActive(color.has_value());
}

void ItemView::SetLevelArmor(const items::Item& item) {
  if (LevelArmorView* view = _levelArmorView.Get()) view->InitializeFrom(item);
}
void ItemView::HideLevelArmor() {
  if (_levelArmorView) _levelArmorView->SetVisible(false);
}
void ItemView::SetLevelCartridge(const items::Item& item) {
  if (LevelCartridgeView* view = _levelCartridgeView.Get()) view->InitializeFrom(item);
}

void ItemView::SetSelected(bool selected) {
  SetActive(_selectedOverlay, selected);
}
bool ItemView::IsSelected() const {
  // The overlay itself is the record of the selection, so a view without one never counts as
  // selected.
  return _selectedOverlay && _selectedOverlay->IsActiveSelf();
}
void ItemView::SetDimOverlay(bool visible) {
  SetActive(_dimOverlay, visible);
}
void ItemView::SetDragHighlighting(bool visible) {
  SetActive(_dimDragOverlay, visible);
}
void ItemView::SetGuidelineVisible(bool visible) {
  SetActive(_guidelineView, visible);
}
void ItemView::SetLockedView(bool visible) {
  SetActive(_lockedView, visible);
}
void ItemView::SetNoSpaceMark(bool visible) {
  // A request to show the mark is dropped if ShowItem has cleared the flag; a request to hide it
  // goes through in either case.
  SetActive(_noSpaceMark, visible && _showNoSpaceMark);
}
void ItemView::SetLinkMark(bool visible) {
  SetActive(_linkMark, visible);
}
void ItemView::SetLinkMark(Highlighting highlighting) {
  // Just these two highlightings show the mark. The others, Normal among them, remove it.
  SetLinkMark(highlighting == Highlighting::NotAvailable || highlighting == Highlighting::Action);
}

void ItemView::SetIsInspected(bool inspected) {
  SetActive(_notInspectedOverlay, !inspected);
  _inspected = inspected;
  // The style is set in one direction only. For an inspected item the choice is left to SetUsable,
  // which ShowItem calls next.
  if (!inspected) _style.SetValue(State::NotInspected);
  UpdateDim();
}
void ItemView::SetUnavailable(bool unavailable) {
  // Kept as a flag of its own, so that becoming available again doesn't brighten an icon that is
  // dim for another reason.
  _unavailable = unavailable;
  UpdateDim();
}

// SetOffer drives this highlighting from the item's offer. The outline and the overlay below have
// views of their own, so the three can be shown at once.
void ItemView::SetShoppingHighlighting(Highlighting highlighting) {
  SetHighlighting(_shoppingHighlighting, highlighting);
}
void ItemView::SetOutlineHighlighting(Highlighting highlighting) {
  SetHighlighting(_outlineHighlightingView, highlighting);
}
void ItemView::SetOverlayHighlighting(Highlighting highlighting) {
  SetHighlighting(_overlayHighlightingView, highlighting);
}

}  // namespace ui
