/*
 * Turns one attribute of an item into display strings and styles, and puts them into the widgets
 * of a row. CreateViewData builds a Data record without touching a widget, so a caller can still
 * adjust its fields before InitializeFrom pushes the record into the row. The value and its sign
 * travel separately, since each has its own root, label and style. InitializeFrom leaves the
 * progress bar alone; SetProgress drives it on its own.
 */
#include "ui/items/views/item/ItemAttributeView.h"

#include "core/locale/LocalizationUtils.h"
#include "engine/ui/Label.h"
#include "items/attributes/AttributeData.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/framework/ProgressBars.h"
#include "ui/framework/lists/GenericLevelView.h"

namespace ui {

void ItemAttributeView::Describe(engine::TypeBuilder<ItemAttributeView>& t) {
  t.Base<BaseView>();
  t.Field("_dotRoot", &ItemAttributeView::_dotRoot);
  t.Field("_title", &ItemAttributeView::_title);
  t.Field("_valueRoot", &ItemAttributeView::_valueRoot);
  t.Field("_value", &ItemAttributeView::_value);
  t.Field("_defaultValueFormat", &ItemAttributeView::_defaultValueFormat);
  t.Field("_signRoot", &ItemAttributeView::_signRoot);
  t.Field("_sign", &ItemAttributeView::_sign);
  t.Field("_progressBar", &ItemAttributeView::_progressBar);
  t.Field("_genericLevelView", &ItemAttributeView::_genericLevelView);
  t.Field("_titleStyleController", &ItemAttributeView::_titleStyleController);
  t.Field("_valueStyleController", &ItemAttributeView::_valueStyleController);
  t.Field("_signStyleController", &ItemAttributeView::_signStyleController);
}

void ItemAttributeView::Data::Describe(engine::TypeBuilder<Data>& t) {
  t.Field("Title", &Data::Title);
  t.Field("ValueFormat", &Data::ValueFormat);
  t.Field("Value", &Data::Value);
  t.Field("Sign", &Data::Sign);
  t.Field("LevelTemplate", &Data::LevelTemplate);
  t.Field("TitleStyle", &Data::TitleStyle);
  t.Field("ValueStyle", &Data::ValueStyle);
  t.Field("SignStyle", &Data::SignStyle);
  t.Field("SignSpace", &Data::SignSpace);
  t.Field("ShowDot", &Data::ShowDot);
  t.Field("Level", &Data::Level);
}

ItemAttributeView::Data ItemAttributeView::CreateViewData(const items::AttributeData& attribute, float value,
                                                          float baseValue) {
  Data data;
  data.Title = core::LocalizationUtils::CreateLocalizedString(attribute.LocalizedName);
  data.Value = attribute.GetValueAsReadableString(value, baseValue);
  // The sign has a label of its own, so one leading sign is cut off here: "+5" becomes "5".
  if (data.Value.starts_with('+') || data.Value.starts_with('-')) data.Value.erase(0, 1);
  data.Sign = attribute.GetSign(value, baseValue);
  data.SignSpace = attribute.Has(items::AttributeData::UseArrowSign);
  // An unchanged value keeps State::Normal; a changed one gives the value and its sign the same
  // style.
  if (attribute.IsChanged(value, baseValue))
    data.ValueStyle = data.SignStyle = attribute.IsPositive(value, baseValue) ? State::Green : State::Red;
  return data;
}

void ItemAttributeView::InitializeFrom(const Data& data) const {
  _title->SetString(data.Title);
  SetValue(data.Value, data.ValueFormat.IsEmpty() ? _defaultValueFormat : data.ValueFormat);
  SetSign(data.Sign, data.SignSpace);
  SetLevel(data.LevelTemplate, data.Level);
  _dotRoot->SetActive(data.ShowDot);
  _titleStyleController.SetValue(data.TitleStyle);
  _valueStyleController.SetValue(data.ValueStyle);
  _signStyleController.SetValue(data.SignStyle);
}

void ItemAttributeView::SetProgress(float value, float maxValue) const {
  // The bar takes percent: 30 of 120 gives 25. A maximum of zero or less gives 0 instead of a
  // division by zero.
  if (AbstractProgressBarView* bar = _progressBar.Get()) bar->SetProgress(maxValue > 0 ? value * 100 / maxValue : 0);
}

void ItemAttributeView::SetValue(const std::string& value, const engine::LocalizedString& format) const {
  _valueRoot->SetActive(!value.empty());
  // The format may be the row's own default, so the argument goes into a copy.
  engine::LocalizedString text = format;
  text.SetArguments({value});
  _value->SetString(text);
}

void ItemAttributeView::SetSign(const std::string& sign, bool signSpace) const {
  _signRoot->SetActive(!sign.empty());
  _sign->SetText(sign);
  // The flag only moves the sign within its label; no space character is added to the text.
  _sign->SetAlignment(signSpace ? engine::Alignment::MiddleLeft : engine::Alignment::MiddleRight);
}

void ItemAttributeView::SetLevel(const engine::AssetRef<engine::Template>& levelTemplate,
                                 std::optional<int32_t> level) const {
  // Both the template and the number are needed. A level of 0 counts as present, because the
  // optional is tested and not its number.
  const bool isShown = levelTemplate && level;
  _genericLevelView->SetVisible(isShown);
  if (isShown) _genericLevelView->SetLevel(levelTemplate, *level);
}

}  // namespace ui
