/*
 * Checks the way from a JSON file to live objects: reading templates, copying them, reporting
 * mistakes, checking a folder of content and instantiating by address. The classes at the top
 * describe their fields to the type registry, and kCell uses them together with references to
 * other files that the fixture adds. Most tests load that cell and look at the copies, or change
 * one piece of its text and look at the log.
 */
#include <fstream>

#include "engine/scene/ContentCheck.h"
#include "engine/scene/EventList.h"
#include "engine/scene/Template.h"
#include "engine/scene/TemplateReader.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TemporaryFolder.h"
#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"
#include "engine/ui/Label.h"

namespace engine {
namespace {

class CellSettings final : public SettingsAsset {
 public:
  ENGINE_TYPE(CellSettings)
  int columns = 3;
  Ref<SceneObject> icon;
};
void CellSettings::Describe(TypeBuilder<CellSettings>& t) {
  t.Base<SettingsAsset>();
  // The string is the key in the files and need not match the member's name. If it changes, files
  // with the old key are reported.
  t.Field("_columns", &CellSettings::columns);
  t.Field("_icon", &CellSettings::icon);
}

class PlaySoundEvent final : public Component {
 public:
  ENGINE_TYPE(PlaySoundEvent)
  std::vector<Ref<Label>> sounds;
};
void PlaySoundEvent::Describe(TypeBuilder<PlaySoundEvent>& t) {
  t.Base<Component>();
  t.Field("_soundEvents", &PlaySoundEvent::sounds);
}

// The values are single bits, so a file can list several names: Frame and Count give 2 + 4 = 6.
enum class CellPart : uint8_t { Icon = 1, Frame = 2, Count = 4 };
void Describe(TypeBuilder<CellPart>& t) {
  t.Value("Icon", CellPart::Icon).Value("Frame", CellPart::Frame).Value("Count", CellPart::Count);
}

class ItemView final : public Component {
 public:
  ENGINE_TYPE(ItemView)
  void PlayClickSound(int times) { clicks += times; }

  // Stays 12 if the file's value can't be read, which a test below relies on.
  int spacing = 12;
  Ref<Label> nameLabel;
  Ref<PlaySoundEvent> clickSound;
  AssetRef<CellSettings> settings;
  std::vector<Ref<SceneObject>> parts;
  OrderedMap<std::string, Vec2> offsets;
  CellPart shown = CellPart::Icon;
  EventList callback;
  int clicks = 0;  // not described to the type registry, so never copied
};
void ItemView::Describe(TypeBuilder<ItemView>& t) {
  t.Base<Component>();
  t.Field("_defaultSpacing", &ItemView::spacing);
  t.Field("_nameLabel", &ItemView::nameLabel);
  t.Field("_clickSoundEvent", &ItemView::clickSound);
  t.Field("_itemViewSettings", &ItemView::settings);
  t.Field("_parts", &ItemView::parts);
  t.Field("_offsets", &ItemView::offsets);
  t.Field("_shown", &ItemView::shown);
  t.Field("_callback", &ItemView::callback);
  // An event in a file can only call operations that are registered here by name.
  t.Method("PlayClickSound", &ItemView::PlayClickSound);
}

// Tests replace pieces of this text by exact match, so a change in its spacing or order must be
// made in their search strings, too.
constexpr std::string_view kCell = R"({ "format": 1, "objects": [ { "id": "cell", "name": "ItemCell", "layer": "UI",
  "rect": { "anchorMin": [0,1], "anchorMax": [0,1], "position": [70,-70], "size": [140,140] },
  "components": [
    { "id": "view", "type": "ItemView", "_defaultSpacing": 0, "_shown": ["Frame", "Count"],
      "_nameLabel": {"ref": "name"}, "_clickSoundEvent": {"ref": "click"}, "_offsets": [["a", [1, 2]]],
      "_parts": [{"ref": "name"}, {"ref": "ok/label"}, null],
      "_itemViewSettings": {"asset": "UI/ItemViewSettings"}, "_callback": [ {"ref": "cell", "call": "PlayClickSound"} ] },
    { "id": "click", "type": "PlaySoundEvent", "_soundEvents": [ {"asset": "Audio/UiSounds", "ref": "tap"} ] } ],
  "children": [
    { "id": "name", "name": "Name", "rect": {}, "components": [ {"type": "Label", "fontSize": 28, "color": "#FF000080"},
        {"type": "LocalizedText", "string": {"table": "Items", "key": "level", "vars": {"level": 3}}} ] },
    { "id": "ok", "template": "UI/Button", "set": {"label.text": "OK"} } ] } ] })";

struct TemplateTest : testing::Test {
  TemplateTest() {
    // The files name these classes, so they must be registered before the first load.
    TypeRegistry::Shared().Add<CellSettings, PlaySoundEvent, ItemView>();
    app.Assets().AddFile("UI/Cell", kCell);
    app.Assets().AddFile("UI/Button", R"({ "format": 1, "objects": [ { "name": "Button", "children": [
        { "id": "label", "name": "Text", "rect": {}, "components": [ {"type": "Label", "text": "?"} ] } ] } ] })");
    app.Assets().AddFile("UI/ItemViewSettings",
                         R"({ "format": 1, "type": "CellSettings", "_columns": 5, "_icon": {"asset": "UI/Button"} })");
    app.Assets().AddFile("Audio/UiSounds", R"({ "format": 1, "objects": [ { "name": "Sounds", "rect": {},
        "components": [ {"id": "tap", "type": "Label", "text": "tap"} ] } ] })");
  }

  // Loads the cell's file with `from` replaced by `to`, and returns the log.
  std::string LoadChanged(std::string_view from, std::string_view to) {
    std::string text(kCell);
    // Replaces the first match only. If `from` isn't in the text, replace throws
    // std::out_of_range, so an outdated search string doesn't go unnoticed.
    text.replace(text.find(from), from.size(), to);
    // A new address for each call makes sure that the changed text is read and not a template
    // loaded before.
    const std::string address = "UI/Changed" + std::to_string(++changes);
    app.Assets().AddFile(address, text);
    LogCapture log(LogLevel::Error);
    const ItemView& view = *app.LoadTemplate(address).Root().Find<ItemView>();
    // Kept for tests that look at the values after a mistake and not only at the log.
    changed = Instantiate(view);
    return log.Text();
  }

  HeadlessApp app;
  ItemView* changed = nullptr;
  int changes = 0;
};

TEST_F(TemplateTest, ReadsEveryKindOfValue) {
  LogCapture log(LogLevel::Error);
  const SceneObject& cell = app.LoadTemplate("UI/Cell").Root();
  const ItemView& view = *cell.Find<ItemView>();
  EXPECT_EQ(log.Text(), "");
  EXPECT_EQ(cell.Find<RectTransform>()->Size(), (Vec2{140, 140}));
  // The file gives no pivot, so this is the default.
  EXPECT_EQ(cell.Find<RectTransform>()->Pivot(), (Vec2{0.5f, 0.5f}));
  EXPECT_EQ(cell.GetTransform().LocalPosition(), (Vec3{70, -70, 0}));
  EXPECT_EQ(cell.Layer(), 1);
  // The child names no layer and takes the one of its parent.
  EXPECT_EQ(cell.Child(0).Layer(), 1);
  EXPECT_EQ(view.spacing, 0);
  EXPECT_EQ(static_cast<int>(view.shown), 6);
  EXPECT_EQ(*view.offsets.Find("a"), (Vec2{1, 2}));
  // The id belongs to an object, but the field wants a Label, so the reader takes the one on that
  // object.
  ASSERT_EQ(view.nameLabel.Get(), cell.Child(0).Find<Label>());
  EXPECT_EQ(view.nameLabel->GetColor().ToString(), "#FF000080");
  // The path ok/label leads into the nested template, whose "?" was replaced through "set".
  EXPECT_EQ(view.parts[1]->Find<Label>()->Text(), "OK");
  EXPECT_FALSE(view.parts[2]);
  EXPECT_EQ(view.settings->columns, 5);
  EXPECT_EQ(view.settings->icon->Name(), "Button");
  EXPECT_EQ(view.clickSound->sounds[0]->Text(), "tap");
}

TEST_F(TemplateTest, CopiesReferToThemselves) {
  const Template& cell = app.LoadTemplate("UI/Cell");
  SceneObject* a = Instantiate(cell);
  // This copies the copy and not the template, and must still keep the template's id.
  SceneObject* b = Instantiate(*a);
  auto &first = *a->Find<ItemView>(), &second = *b->Find<ItemView>();
  // References within the tree lead to the new copy's own parts, while assets and parts of other
  // files are shared.
  EXPECT_EQ(second.nameLabel.Get(), b->Child(0).Find<Label>());
  EXPECT_EQ(second.parts[1].Get(), b->FindChild("Text"));
  EXPECT_EQ(second.settings.Get(), first.settings.Get());
  EXPECT_EQ(second.clickSound->sounds[0].Get(), first.clickSound->sounds[0].Get());
  EXPECT_EQ(b->TemplateId(), cell.Id());

  const auto levelOf = [](const ItemView& view) {
    return view.nameLabel->Find<LocalizedText>()->GetString().Variables().Find<IntVariable>("level");
  };
  // Variables belong to each copy, so the 4 set here must not show up in the second one, which
  // keeps the 3 from the file.
  levelOf(first)->Set(4);
  EXPECT_EQ(levelOf(second)->Get(), 3);

  // Copying a live object copies its present state, and the copy's event calls the copy.
  first.nameLabel->SetText("Sword");
  first.clicks = 5;
  ItemView* third = Instantiate(first, &CreateObject("List"), Place(Pose{{1, 2, 0}, {}}),
                                [](SceneObject& copy) { copy.FindChild("Name")->SetActive(false); });
  // The count of 5 isn't copied, so the new component starts from 0 and gets 2. If the event still
  // called the first one, this would stay 0.
  third->callback.Raise(2);
  EXPECT_EQ(third->clicks, 2);
  EXPECT_EQ(third->nameLabel->Text(), "Sword");
  EXPECT_FALSE(third->nameLabel->IsActiveAndEnabled());
  EXPECT_EQ(third->Object().Position(), (Vec3{1, 2, 0}));
}

TEST_F(TemplateTest, ReportsWrongFieldsAndReferences) {
  // The id is on the object here and not on the Label, so the last case needs the search for a
  // Label, too.
  app.Assets().AddFile("Audio/Bell", R"({ "format": 1, "objects": [ { "id": "ring", "name": "Bell", "rect": {},
      "components": [ {"type": "Label", "text": "ring"} ] } ] })");
  // Each row has the text to find, its replacement and a part of the expected message. The first
  // message contains the address UI/Changed1, so that row must stay first.
  const std::vector<std::array<std::string_view, 3>> cases = {
      {R"("_nameLabel")", R"("_nameLabl")", "UI/Changed1: ItemCell._nameLabl: there is no such field"},
      {R"("_nameLabel": {"ref": "name"})", R"("_nameLabel": {"ref": "nam"})",
       "ItemCell._nameLabel: there is no id nam"},
      {R"("_nameLabel": {"ref": "name"})", R"("_nameLabel": {"ref": "click"})", "there is no Label on ItemCell"},
      {R"({"ref": "ok/label"})", "5", "ItemCell._parts: "},
      {R"("PlayClickSound")", R"("Play")", "there is no operation Play"},
      {R"("fontSize": 28)", R"("fontSize": "big")", "ItemCell/Name.fontSize: "},
      {R"({"type": "Label", )", R"({"type": "Lable"}, {"type": "Label", )", "there is no component class Lable"},
      {R"("label.text")", R"("label.txt")", "Button/Text.txt: there is no such field"},
      {R"("size": [140,140])", R"("size": [140,140,3])", "a Vec2 has 2 numbers"},
      // The second sound is wrong while the first one is still being loaded.
      {R"({"asset": "Audio/UiSounds", "ref": "tap"})", R"({"asset": "Audio/Bell", "ref": "ring"}, 5)", "_soundEvents"},
  };
  for (const auto& [from, to, message] : cases) {
    const std::string log = LoadChanged(from, to);
    EXPECT_NE(log.find(message), std::string::npos) << to << "\n" << log;
    // One line means one error: a mistake must not cause others after it.
    EXPECT_EQ(std::ranges::count(log, '\n'), 1) << log;
  }
  // A field that can't be read keeps the value from its constructor.
  LoadChanged(R"("_defaultSpacing": 0)", R"("_defaultSpacing": "none")");
  EXPECT_EQ(changed->spacing, 12);
  // The entry "b" has no value. The good entry "a" is dropped as well, since a field is read as a
  // whole or not at all.
  LoadChanged(R"([["a", [1, 2]]])", R"([["a", [1, 2]], ["b"]])");
  EXPECT_EQ(changed->offsets.Count(), 0u);
  EXPECT_NE(LoadChanged("UI/ItemViewSettings", "UI/Nothing").find("there is no CellSettings UI/Nothing"),
            std::string::npos);
}

TEST_F(TemplateTest, ContentIsChecked) {
  const TemporaryFolder folder;
  const auto write = [&](const std::string& name, std::string_view text) {
    // The stream is a temporary and closes at the end of the statement, so the file is complete
    // before anything reads it.
    std::ofstream(folder.Path() + '/' + name) << text;
  };
  write("Good.json",
        R"({"format": 1, "objects": [{"name": "Good", "rect": {}, "components": [{"type": "Label", "text": "a"}]}]})");
  // This has no objects and isn't counted, so the report below has two files and not three.
  write("Names.json", R"({"languages": []})");
  write("Town.scene", R"({"format": 1, "objects": [{"template": "Good"}, {"name": "Twice"}, {"name": "Twice"}]})");
  AssetService assets(Catalog::OfFolder(folder.Path()));
  EXPECT_EQ(CheckContent(assets).errors, 0);

  // A static can be used in the lambda below without a capture, so the check holds no reference to
  // this function's locals.
  static const Logger logger = Logger::Get("Test");
  AddContentCheck([](const std::string& address, std::span<SceneObject* const> roots) {
    if (roots.size() > 1 && roots[1]->Name() == roots[2]->Name()) logger.Error("{File} has a name twice", address);
  });
  // The same file gets a field that doesn't exist. This is one error, and the double name in the
  // town is the other. The town uses Good, too, but the field isn't counted twice.
  write("Good.json",
        R"({"format": 1, "objects": [{"name": "Bad", "rect": {}, "components": [{"type": "Label", "txt": "a"}]}]})");
  const ContentReport report = CheckContent(assets);
  EXPECT_EQ(report.files, 2);
  EXPECT_EQ(report.errors, 2);
}

TEST_F(TemplateTest, RefusesRings) {
  // A needs B and B needs A. The load must end with one message instead of going round forever.
  app.Assets().AddFile("A", R"({ "format": 1, "objects": [ {"name": "A", "children": [ {"template": "B"} ]} ] })");
  app.Assets().AddFile("B", R"({ "format": 1, "objects": [ {"name": "B", "children": [ {"template": "A"} ]} ] })");
  LogCapture log;
  app.LoadTemplate("A");
  EXPECT_EQ(log.Count(LogLevel::Error, "which needs it, too"), 1) << log.Text();
}

TEST_F(TemplateTest, InstantiatesByAddress) {
  SceneObject& parent = CreateObject("Screen");
  SceneObject& listener = CreateObject("Listener");
  // Holds back the file until FinishLoad, so all the requests below are made while it is still
  // loading.
  app.Assets().Hold("UI/Button");
  Ref<SceneObject> made;
  InstanceLoad load = InstantiateAsync("UI/Button", &parent);
  load.OnDone(&parent, [&](InstanceResult result) { made = result.object; });
  InstanceLoad unheard = InstantiateAsync("UI/Button", &parent);
  // The listener dies before the load is done, so this must not be called.
  unheard.OnDone(&listener, [](InstanceResult) { FAIL(); });
  { const InstanceLoad dropped = InstantiateAsync("UI/Button", &parent); }
  InstanceLoad unread = InstantiateAsync("UI/Button", &parent);
  DestroyNow(&listener);

  app.FinishLoad("UI/Button");
  // The file is there now, but the instances are made in the next step.
  EXPECT_FALSE(load.IsDone());
  app.Step();
  ASSERT_TRUE(made);
  EXPECT_TRUE(unread.IsDone());
  // Nobody took this result, so its object goes with the handle. Only the one handed to `made` is
  // left under the parent.
  unread = {};
  app.Step();
  EXPECT_EQ(parent.ChildCount(), 1u);
  // The result was handed over, so dropping this handle leaves the object alone, and the template
  // stays loaded for it.
  load = {};
  EXPECT_TRUE(app.Assets().IsLoaded("UI/Button", Template::StaticType()));

  // An object that wasn't made by address is refused, and so is an empty reference.
  EXPECT_FALSE(ReleaseInstance(&parent));
  EXPECT_FALSE(ReleaseInstance({}));
  EXPECT_TRUE(ReleaseInstance(made));
  // The last handle goes here. After the next step nothing needs the template any more, and it is
  // unloaded.
  unheard = {};
  app.Step();
  EXPECT_FALSE(made);
  EXPECT_FALSE(app.Assets().IsLoaded("UI/Button", Template::StaticType()));
}

}  // namespace
}  // namespace engine
