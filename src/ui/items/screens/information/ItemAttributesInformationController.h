#pragma once

#include <vector>

#include "engine/scope/EntryPoints.h"
#include "items/attributes/AttributeData.h"
#include "ui/framework/data/GrowOnlyBehaviourPool.h"
#include "ui/items/views/item/ItemAttributeView.h"

namespace items {
class Item;
}

namespace ui {

// The list of facts in an item's panel: its condition, the values for its type of item, and the attributes that it
// changes.
class ItemAttributesInformationController final : public engine::Component, public engine::IInjectable {
 public:
  ENGINE_TYPE(ItemAttributesInformationController)

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(const items::Item& item);
  bool HasAttributes() const { return !_attributeViews.empty(); }
  void SetVisible(bool visible) const { Object().SetActive(visible); }

 private:
  using Data = ItemAttributeView::Data;
  struct Row {
    int32_t priority;  // rows with a higher priority are further up
    Data data;
  };
  using Rows = std::vector<Row>;

  void AddCondition(const items::Item& item, Rows& rows) const;
  static void AddInfoRows(const items::Item& item, Rows& rows);  // adds the facts from the item's template
  void AddKindRows(const items::Item& item, Rows& rows) const;
  void AddModifiedAttributes(const items::Item& item, Rows& rows) const;
  void ShowErgonomics(const items::Item& item, float value, float baseValue, Data& data) const;
  void Show(const Rows& rows);

  GrowOnlyBehaviourPool _rowsPool;
  engine::Ref<engine::SceneObject> _rowsRoot;
  engine::Ref<BaseView> _leakageIcon;  // for cartridges: the wounds that they can cause
  engine::Ref<BaseView> _jammedIcon;
  // Rows without values, which are added later.
  Data _healthAttributeInfo;
  Data _rateOfFireAttributeInfo;
  Data _effectiveRangeAttributeInfo;
  engine::LocalizedString _armorMaterialTitle;  // of the condition of armor: how far repairs can still restore it
  Data _armorPointsInfo;
  Data _armorPiercingClassInfo;
  Data _damageInfo;
  engine::LocalizedString _firearmErgonomicsOverride;
  engine::LocalizedString _moduleErgonomicsOverride;

  std::vector<engine::Ref<ItemAttributeView>> _attributeViews;
  const items::IAttributeDataRepository* _attributeDataRepository = nullptr;
};

}  // namespace ui
