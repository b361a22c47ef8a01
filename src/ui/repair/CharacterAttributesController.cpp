/*
 * Builds a list of rows that compares the equipped body parts with those of the character's
 * template. InitializeFrom computes the original values once; after that, OnUpdate watches the
 * version of the equipment and calls Refresh when it differs from the last one shown. Refresh
 * rebuilds all rows: health first, then the attributes that pass the filter, sorted by priority.
 * Two attribute hosts hold the modifiers, one for the original parts and one for the current ones,
 * and InjectFrom has to create them before anything else runs.
 */
#include "ui/repair/CharacterAttributesController.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/base/TextFormat.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/AttributeComponents.h"
#include "items/components/BodyComponents.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsManager.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("CharacterAttributesController");

void CharacterAttributesController::Describe(engine::TypeBuilder<CharacterAttributesController>& t) {
  using C = CharacterAttributesController;
  t.Base<engine::Component>().Implements<engine::IInjectable>().Mark(engine::Steps::kUpdate);
  t.Field("_attributesRoot", &C::_attributesRoot);
  t.Field("_attributesPool", &C::_attributesPool);
  t.Field("_healthTitle", &C::_healthTitle);
  t.Field("_healthValue", &C::_healthValue);
  t.Field("_requiredAttributeIds", &C::_requiredAttributeIds);
}

void CharacterAttributesController::InjectFrom(engine::Scope& scope) {
  scope.Get(_itemsManager, _attributeDataRepository);
  _attributeDefaultsHost.emplace(*_attributeDataRepository);
  _attributeModifiedHost.emplace(*_attributeDataRepository);
}

void CharacterAttributesController::InitializeFrom(const items::Equipment& equipment,
                                                   const items::Item& characterItem) {
  // PrepareDefaults uses this component without a check, so an item that lacks it must not get
  // past this point.
  if (!characterItem.HasComponent<items::EquipmentComponent>())
    return kLog.Error("Can't find Equipment component in item (ItemId={ItemId};ItemTempalteId={ItemTempalteId})",
                      characterItem.Id(), characterItem.TemplateId());
  _equipment = &equipment;
  PrepareDefaults(characterItem);
}

void CharacterAttributesController::Shutdown() {
  _equipment = nullptr;
  Clear();
}

void CharacterAttributesController::OnUpdate() {
  if (_equipment && _equipment->Version() != _lastEquipmentVersion) Refresh();
}

void CharacterAttributesController::Clear() {
  // The list is emptied before its views go back to the pool, so it never refers to a view that
  // has been returned.
  for (const auto& view : std::exchange(_attributeViews, {}))
    if (view) _attributesPool.Destroy(view->Object());
}

// --- Effects of body parts

static float MaxHealthOf(const items::Item& item) {
  // Items that aren't body parts count as 0, so callers can add up the results without a check.
  const auto* bodyPart = item.GetComponent<items::BodyPartComponent>();
  return bodyPart ? bodyPart->MaxHealthDefault() : 0;
}

static void AddModifiersOf(const items::Item& item, items::AttributeHost& host) {
  using Modifier = items::AttributeModifierComponent;
  // Only the modification for an equipped item in its default state counts. An item without such a
  // modifier, or without a source in it, leaves the host unchanged.
  const auto* modifier = item.GetComponent<Modifier>();
  const auto* settings = modifier ? modifier->GetAttributeModificationSettings(Modifier::ActivationType::Equipped,
                                                                               Modifier::StateType::Default)
                                  : nullptr;
  if (settings && settings->AttributeModificationSource)
    host.AddAttributeModificationSource(settings->AttributeModificationSource);
}

void CharacterAttributesController::PrepareDefaults(const items::Item& characterItem) {
  // The host outlives a single character, so a second InitializeFrom would otherwise add its
  // modifiers to those of the first.
  _attributeDefaultsHost->ClearAttributeModificationSources();
  _defaultMaxHealth = 0;
  const auto* character = characterItem.GetComponent<items::EquipmentComponent>();
  for (const core::UniqueId& templateId : character->DefaultBodyPartTemplateIds()) {
    const items::Item* bodyPart = _itemsManager->TryGetTemplate(templateId);
    // A template that can't be found is left out of both the health and the attributes.
    if (!bodyPart) continue;
    _defaultMaxHealth += MaxHealthOf(*bodyPart);
    AddModifiersOf(*bodyPart, *_attributeDefaultsHost);
  }
}

// --- The rows

void CharacterAttributesController::Refresh() {
  // Clearing comes before the check, so a call without equipment leaves an empty list instead of
  // old rows.
  Clear();
  if (!_equipment) return;
  // Remembers the version that the rows stand for, so that OnUpdate doesn't build them again in
  // the next frame.
  _lastEquipmentVersion = _equipment->Version();
  std::vector<Row> rows{HealthRow()};
  AddAttributeRows(rows);
  // Rows with equal priority keep the order in which they were added. Health has the highest
  // possible priority and is added first, so it stays on top even if an attribute has the same
  // one.
  std::ranges::stable_sort(rows, std::ranges::greater(), &Row::Priority);
  for (const Row& row : rows) {
    auto& view = _attributesPool.Instantiate<ItemAttributeView>(*_attributesRoot);
    view.InitializeFrom(row.Data);
    view.SetVisible(true);
    _attributeViews.emplace_back(&view);
  }
}

CharacterAttributesController::Row CharacterAttributesController::HealthRow() const {
  using State = ItemAttributeView::State;
  float maxHealth = 0;
  for (const auto& [slotIndex, item] : _equipment->GetEquippedItems())
    if (_equipment->IsBodyPartSlot(slotIndex)) maxHealth += MaxHealthOf(item);
  ItemAttributeView::Data data{.Title = _healthTitle,
                               .ValueFormat = _healthValue,
                               .Value = engine::FormatNumber(maxHealth, "0.#"),
                               .SignSpace = true};
  // With an original maximum of 100, a current 120 gets a green ▲ and 80 a red ▼. At exactly 100
  // the row has neither sign nor colour.
  if (maxHealth != _defaultMaxHealth) {
    const bool isBetter = maxHealth > _defaultMaxHealth;
    data.Sign = isBetter ? "▲" : "▼";
    data.ValueStyle = data.SignStyle = isBetter ? State::Green : State::Red;
  }
  return {std::numeric_limits<int32_t>::max(), std::move(data)};
}

void CharacterAttributesController::AddAttributeRows(std::vector<Row>& rows) {
  items::AttributeHost& modified = *_attributeModifiedHost;
  // The host is kept between refreshes, so without this the modifiers of parts that were replaced
  // would still count.
  modified.ClearAttributeModificationSources();
  for (const auto& [slotIndex, item] : _equipment->GetEquippedItems())
    if (_equipment->IsBodyPartSlot(slotIndex)) AddModifiersOf(item, modified);
  for (const auto& attribute : _attributeDataRepository->GetAllData()) {
    if (attribute->AttributeType != items::AttributeType::Number || attribute->IsHidden) continue;
    const auto id = static_cast<items::AttributeId>(attribute->Id);
    const std::optional<float> value = modified.TryGetFloatValue(id);
    const std::optional<float> baseValue = _attributeDefaultsHost->TryGetFloatValue(id);
    // A comparison needs both sides, so an attribute without a value in either host gets no row,
    // even if it is required.
    if (!value || !baseValue) continue;
    const bool isRequired = std::ranges::find(_requiredAttributeIds, id) != _requiredAttributeIds.end();
    // Required attributes appear even when unchanged; the others only if the attribute itself
    // regards the two values as different.
    if (!isRequired && !attribute->IsChanged(*value, *baseValue)) continue;
    rows.push_back({attribute->DisplayPriority, ItemAttributeView::CreateViewData(*attribute, *value, *baseValue)});
  }
}

}  // namespace ui
