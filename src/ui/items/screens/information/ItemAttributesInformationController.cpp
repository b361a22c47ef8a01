/*
 * Turns one item into a sorted list of rows and shows it. InitializeFrom passes a local list
 * through four methods, each of which appends rows with a priority; the list is then sorted and
 * given to Show, which replaces the views of the previous item. Only the views and the two
 * cartridge icons carry over from one item to the next, so each call has to set them anew.
 * InjectFrom has to run first, because the modified attributes are looked up in the injected
 * repository.
 */
#include "ui/items/screens/information/ItemAttributesInformationController.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/base/Numeric.h"
#include "engine/base/TextFormat.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/attributes/AttributeHost.h"
#include "items/components/AttributeComponents.h"
#include "items/components/BodyComponents.h"
#include "items/components/CartridgeComponent.h"
#include "items/components/ContainerComponents.h"
#include "items/components/DescriptiveComponents.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/FirearmComponent.h"
#include "items/containers/SlotItemsContainer.h"

namespace ui {

namespace {

using State = ItemAttributeView::State;

// The two ends of the integer range, which leave all values between them to the item's own values
// and attributes.
constexpr int32_t kFirst = std::numeric_limits<int32_t>::max();
constexpr int32_t kLast = std::numeric_limits<int32_t>::min();
constexpr float kFirearmErgonomics = 60;  // percent, of a weapon without modifiers

std::string Text(float value) {
  return engine::FormatNumber(value, "");
}

// Carries the numbers 1 to 5 over unchanged, so both enums must give the same number to the same
// style. Other numbers, such as 0 or 6, become Normal.
State StyleOf(items::AttributeInfo::Style style) {
  const auto number = static_cast<int32_t>(style);
  return number >= 1 && number <= 5 ? static_cast<State>(number) : State::Normal;
}

// Returns armor points as text: current/maximum and, once the maximum has shrunk, the initial maximum in brackets.
std::string ArmorPoints(const items::DurabilityComponent& durability) {
  // Rounds up, so that a small remainder such as 0.2 points still shows as 1 and not as 0.
  const auto text = [](float points) { return engine::FormatNumber(std::ceil(points), "0"); };
  const std::string maximum = text(durability.MaxDurability()), initial = text(durability.InitialMaxDurability());
  const std::string points = text(durability.Durability()) + "/" + maximum;
  // Compares the rounded texts and not the numbers, so a loss too small to be seen adds no
  // brackets: maximums of 79.6 and 80 both read 80. With 40 points left, a maximum of 75 and an
  // initial 80, the result is "40/75 (80)".
  return maximum == initial ? points : points + " (" + initial + ")";
}

// Tells whether an item is installed in another one, which then lists the attributes that the item changes.
bool IsInstalled(const items::Item& item) {
  // Looks at the direct parent only. An item without a parent, or one lying in a parent with
  // neither component, counts as not installed.
  const items::Item* parent = item.Parent();
  return parent && (parent->HasComponent<items::SlotItemsContainerComponent>() ||
                    parent->HasComponent<items::FirearmComponent>());
}

// Gives the item's modifications to the host and notes which attributes they change. The list of
// ids is shared between calls, so an attribute changed by several modules gets one row, while the
// host receives the source of each module.
void AddSourcesOf(const items::Item& item, items::AttributeHost& host, std::vector<items::AttributeId>& ids) {
  const auto* modifier = item.GetComponent<items::AttributeModifierComponent>();
  if (!modifier) return;
  using Modifier = items::AttributeModifierComponent;
  const auto* equipped =
      modifier->GetAttributeModificationSettings(Modifier::ActivationType::Equipped, Modifier::StateType::Default);
  const auto* inUse =
      modifier->GetAttributeModificationSettings(Modifier::ActivationType::InUse, Modifier::StateType::Default);
  // Both activation types can yield the same settings object. The second is then replaced by null,
  // which the loop skips, as its changes would otherwise be added twice.
  for (const auto* settings : {equipped, inUse == equipped ? nullptr : inUse}) {
    if (!settings || !settings->AttributeModificationSource) continue;
    host.AddAttributeModificationSource(settings->AttributeModificationSource);
    for (const items::AttributeModifierPtr& change : settings->AttributeModificationSource->GetModifiers())
      if (std::ranges::find(ids, change->GetAttributeId()) == ids.end()) ids.push_back(change->GetAttributeId());
  }
}

}  // namespace

// The views and the repository are not registered here, since Show and InjectFrom fill them at run
// time.
void ItemAttributesInformationController::Describe(engine::TypeBuilder<ItemAttributesInformationController>& t) {
  using C = ItemAttributesInformationController;
  t.Base<engine::Component>().Implements<engine::IInjectable>();
  t.Field("_rowsPool", &C::_rowsPool);
  t.Field("_rowsRoot", &C::_rowsRoot);
  t.Field("_leakageIcon", &C::_leakageIcon);
  t.Field("_jammedIcon", &C::_jammedIcon);
  t.Field("_healthAttributeInfo", &C::_healthAttributeInfo);
  t.Field("_rateOfFireAttributeInfo", &C::_rateOfFireAttributeInfo);
  t.Field("_effectiveRangeAttributeInfo", &C::_effectiveRangeAttributeInfo);
  t.Field("_armorMaterialTitle", &C::_armorMaterialTitle);
  t.Field("_armorPointsInfo", &C::_armorPointsInfo);
  t.Field("_armorPiercingClassInfo", &C::_armorPiercingClassInfo);
  t.Field("_damageInfo", &C::_damageInfo);
  t.Field("_firearmErgonomicsOverride", &C::_firearmErgonomicsOverride);
  t.Field("_moduleErgonomicsOverride", &C::_moduleErgonomicsOverride);
}

void ItemAttributesInformationController::InjectFrom(engine::Scope& scope) {
  scope.Get(_attributeDataRepository);
}

void ItemAttributesInformationController::InitializeFrom(const items::Item& item) {
  Rows rows;
  AddCondition(item, rows);
  AddInfoRows(item, rows);
  AddKindRows(item, rows);
  AddModifiedAttributes(item, rows);
  // The sort has to be stable because priorities can be equal: the condition and the first line of
  // the template can both have kFirst, and the condition stays on top because it was added first.
  std::ranges::stable_sort(rows, std::ranges::greater(), &Row::priority);
  Show(rows);
}

void ItemAttributesInformationController::AddCondition(const items::Item& item, Rows& rows) const {
  const auto* repairable = item.GetComponent<items::IRepairableComponent>();
  const auto condition = repairable ? repairable->GetConditionStateId() : std::nullopt;
  const auto& conditions = battle::LocalizationConstantsAsset::Instance()->ItemConditions;
  // The test for an empty state must come before the state is read. The range check skips states
  // for which the localization asset has no text, so the item simply gets no condition row.
  if (!condition || static_cast<size_t>(*condition) >= conditions.Values.size()) return;
  const auto& value = conditions.Values[static_cast<size_t>(*condition)];
  const bool isArmor = item.HasComponent<items::ArmorComponent>();
  rows.push_back({kFirst,
                  {.Title = isArmor ? _armorMaterialTitle : conditions.Title,
                   .Value = value.Value.Text(),
                   .TitleStyle = conditions.TitleStyle,
                   .ValueStyle = value.ValueStyle}});
}

void ItemAttributesInformationController::AddInfoRows(const items::Item& item, Rows& rows) {
  const auto* info = item.GetComponent<items::InfoComponent>();
  if (!info) return;
  int32_t i = 0;
  for (const items::AttributeInfo& line : info->Attributes()) {
    // Numbers run from each end towards zero, so neither end overflows. For lines before the main
    // attributes this keeps the order of the template: the first gets kFirst and the third kFirst
    // - 2.
    rows.push_back({line.AfterMainAttributes ? kLast + i : kFirst - i,
                    {.Title = core::LocalizationUtils::CreateLocalizedString(line.Title),
                     .Value = line.Value,
                     .TitleStyle = StyleOf(line.TitleStyle),
                     .ValueStyle = StyleOf(line.ValueStyle),
                     .ShowDot = true}});
    ++i;
  }
}

void ItemAttributesInformationController::AddKindRows(const items::Item& item, Rows& rows) const {
  // Takes the row by value, so the value goes into a copy and the prepared field stays empty for
  // the next item.
  const auto add = [&rows](Data data, std::string value, int32_t priority) {
    data.Value = std::move(value);
    rows.push_back({priority, std::move(data)});
  };
  // A body part shows its health and skips the firearm values, even if it had both components. The
  // armor and cartridge rows below are decided independently of this choice.
  if (const auto* bodyPart = item.GetComponent<items::BodyPartComponent>()) {
    add(_healthAttributeInfo, Text(bodyPart->MaxHealthDefault()), 10000);
  } else if (const auto* firearm = item.GetComponent<items::FirearmComponent>()) {
    add(_rateOfFireAttributeInfo, std::to_string(firearm->FireRate()), 10000);
    add(_effectiveRangeAttributeInfo, Text(firearm->Firearm().ZeroingDistance), 9000);
  }
  // Durability alone gives no row here; the points are shown just for armor.
  if (const auto* durability = item.GetComponent<items::DurabilityComponent>();
      durability && item.HasComponent<items::ArmorComponent>())
    add(_armorPointsInfo, ArmorPoints(*durability), 10000);

  const auto* cartridge = item.GetComponent<items::CartridgeComponent>();
  // The icons are set before the early return, since they are not rows and Show doesn't reset
  // them. Otherwise an item that is no cartridge would keep the icons of the cartridge shown
  // before it.
  _leakageIcon->SetVisible(cartridge && cartridge->DamageEffectData().EnableLeakageEffect);
  _jammedIcon->SetVisible(cartridge && cartridge->DamageEffectData().EnableJammedEffect);
  if (!cartridge) return;
  add(_damageInfo, Text(cartridge->DamageData().Damage), 9000);
  // Classes below 1 get no row. The class goes into the level of the row and not into its text,
  // which is why this doesn't use the helper above.
  if (const int32_t piercingClass = cartridge->DamageData().ArmorPiercingClass; piercingClass >= 1) {
    Data data = _armorPiercingClassInfo;
    data.Level = piercingClass;
    rows.push_back({8000, std::move(data)});
  }
}

// Computes the attributes in a temporary host, which holds just the sources gathered here, so the
// item itself isn't changed.
void ItemAttributesInformationController::AddModifiedAttributes(const items::Item& item, Rows& rows) const {
  items::AttributeHost host(*_attributeDataRepository);
  std::vector<items::AttributeId> ids;
  AddSourcesOf(item, host, ids);
  // An item that stands alone also counts the modules in its slots, at any depth. An installed one
  // lists only its own changes, and the item that holds it includes them in its total.
  if (const items::SlotItemsContainer* slots = items::GetSlots(item); slots && !IsInstalled(item))
    for (const items::Item& module : slots->GetItems(/*recursively=*/true)) AddSourcesOf(module, host, ids);

  for (const items::AttributeId id : ids) {
    const items::AttributeData* attribute = _attributeDataRepository->TryGetData(static_cast<int32_t>(id));
    // Drops attributes that the repository doesn't know, that aren't numbers or that are hidden.
    if (!attribute || attribute->AttributeType != items::AttributeType::Number || attribute->IsHidden) continue;
    // Both values are expected to exist, since each id was collected from a source that has been
    // added to the host.
    const float value = *host.TryGetFloatValue(id), baseValue = *host.TryGetFloatBaseValue(id);
    Data data = ItemAttributeView::CreateViewData(*attribute, value, baseValue);
    if (id == items::AttributeId::WeaponErgonomics) ShowErgonomics(item, value, baseValue, data);
    rows.push_back({attribute->DisplayPriority, std::move(data)});
  }
}

// Shows the whole ergonomics of a weapon, but of a module only what it adds.
void ItemAttributesInformationController::ShowErgonomics(const items::Item& item, float value, float baseValue,
                                                         Data& data) const {
  // The change in percent of the base value, rounded to two decimals: from 30 to 31 gives 3.33. A
  // base of 0 is replaced by 1 to avoid dividing by zero, so a value of 0.05 then gives 5.
  const float percent = engine::RoundHalfEven((value - baseValue) * 100 / (baseValue == 0 ? 1 : baseValue) * 100) / 100;
  data.Sign.clear();  // the value has its own sign
  // A weapon with slots adds the change to its standard 60 percent, so -12.5 shows as 47.5. Other
  // items, including firearms without slots, show the change itself, such as +5.
  if (item.HasComponent<items::FirearmComponent>() && items::GetSlots(item)) {
    data.Title = _firearmErgonomicsOverride;
    data.Value = Text(percent + kFirearmErgonomics);
  } else {
    data.Title = _moduleErgonomicsOverride;
    data.Value = (percent > 0 ? "+" : "") + Text(percent);
    data.ValueStyle = percent > 0 ? State::Green : State::Red;
  }
}

void ItemAttributesInformationController::Show(const Rows& rows) {
  // The exchange empties the member first, so it doesn't hold views that are being destroyed.
  // References without a view are skipped.
  for (const auto& view : std::exchange(_attributeViews, {}))
    if (view) _rowsPool.Destroy(view->Object());
  for (const Row& row : rows) {
    // Views are created in the sorted order under one root, which carries the priorities over to
    // the screen.
    auto& view = _rowsPool.Instantiate<ItemAttributeView>(*_rowsRoot);
    view.InitializeFrom(row.data);
    _attributeViews.emplace_back(&view);
  }
}

}  // namespace ui
