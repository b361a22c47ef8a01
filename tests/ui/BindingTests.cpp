#include "ScreenFixture.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"
#include "ui/controllers/ButtonController.h"
#include "ui/framework/Bindings.h"

namespace ui {

TEST(Property, TellsOfEveryWrite) {
  Property<int> price;
  Property<bool> isFree{price, [](int value) { return value == 0; }};
  std::string heard;
  const engine::Subscription early = price.Subscribe([&](int value) { heard += std::to_string(value) + " "; });
  price.OnNext(3);
  price.OnNext(3);
  EXPECT_FALSE(isFree.Value());
  price.OnNext();
  EXPECT_TRUE(isFree.Value());
  EXPECT_EQ(heard, "3 3 0 ");
}

TEST(Property, ValidationDecidesWhen) {
  std::function<void()> accept;
  auto tab = std::make_unique<Property<int>>();
  tab->AddValidation([&](int, std::function<void()> answer) { accept = std::move(answer); });
  tab->OnNext(1);
  const std::function<void()> first = accept;
  tab->OnNext(2);
  EXPECT_EQ(tab->Value(), 0);
  first();
  EXPECT_EQ(tab->Value(), 1);
  tab.reset();
  accept();  // the player answered when the screen was gone
}

struct NameViewData {
  Property<std::string> Name;
  Property<bool> IsHidden;
  Property<Unit> Confirm;
};

class NameView final : public BoundView<NameViewData> {
 public:
  ENGINE_TYPE(NameView)

 private:
  void Initialize(NameViewData& data) override {
    _name.Bind(data.Name);
    _input.Bind(data.Name);
    _hidden.Bind(data.IsHidden);
    _confirm.Bind(data.Confirm);
  }
  void Cleanup(NameViewData&) override {
    _name.Clear();
    _input.Clear();
    _hidden.Clear();
    _confirm.Clear();
  }

  TextBinding _name;
  TextInputBinding _input;
  BaseViewBinding _hidden;
  ButtonBinding _confirm;
};

void NameView::Describe(engine::TypeBuilder<NameView>& t) {
  t.Base<BaseView>();
  t.Field("_name", &NameView::_name);
  t.Field("_input", &NameView::_input);
  t.Field("_hidden", &NameView::_hidden);
  t.Field("_confirm", &NameView::_confirm);
}

TEST_F(ScreenTest, ViewsShowOnlyWhatTheyAreBoundTo) {
  engine::TypeRegistry::Shared().Add<NameView>();
  app.Assets().AddFile("Name", R"({"format": 1, "objects": [{"name": "Name", "rect": {}, "components": [
      {"type": "NameView", "_name": {"_label": {"ref": "label"}}, "_input": {"_inputField": {"ref": "field"}},
       "_hidden": {"_view": {"ref": "panel"}, "_invert": true},
       "_confirm": {"_buttonController": {"ref": "ok/controller"}}}],
    "children": [
      {"name": "Panel", "rect": {}, "components": [{"type": "BaseView", "id": "panel"},
        {"type": "Label", "id": "label"}, {"type": "TextField", "id": "field"}]},
      {"id": "ok", "template": "UI/NamedButton"}]}]})");
  auto& view = Show<NameView>("Name");
  const auto& label = *view.Object().FindChild("Panel")->Find<engine::Label>();
  auto& field = *label.Find<engine::TextField>();
  const auto& button = *view.Object().FindBelow<ButtonController>();
  NameViewData first, second;
  int confirmed = 0;
  const engine::Subscription clicks = first.Confirm.Subscribe([&](const Unit&) { ++confirmed; });
  first.Name.OnNext("Ada");
  first.IsHidden.OnNext(true);
  view.Bind(first);
  EXPECT_EQ(label.Text(), "Ada");
  EXPECT_EQ(field.Text(), "Ada");
  EXPECT_FALSE(label.Object().IsActiveSelf());
  field.SetText("Adam");
  EXPECT_EQ(first.Name.Value(), "Adam");
  EXPECT_EQ(label.Text(), "Adam");
  button.Click();

  view.Bind(second);
  first.Name.OnNext("Eve");
  button.Click();
  EXPECT_EQ(label.Text(), "");
  EXPECT_TRUE(label.Object().IsActiveSelf());
  EXPECT_EQ(confirmed, 1);
  view.Clear();
  field.SetText("nobody");
  EXPECT_EQ(second.Name.Value(), "");
}

}  // namespace ui
