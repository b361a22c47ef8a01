/*
 * Sets up what the quest screens need and offers the helpers that the tests share. The constructor
 * loads a small set of people and levels, registers the services, creates the common screens and
 * finally injects them. The helpers build quest data, turn it into running quests, press buttons
 * by name and collect visible texts.
 */
#include "QuestUiFixture.h"

#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/ui/Label.h"
#include "items/filters/ItemValueFilters.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "ui/controllers/ImageInformationController.h"
#include "ui/fingers/FingerHintManager.h"
#include "ui/items/screens/information/SplitItemController.h"

namespace ui {

QuestUiTest::QuestUiTest() {
  people.InitializeFrom(
      core::JsonAbstractionSerializer(design.TypeResolver, core::JsonAbstractionSerializer::Form::DesignData));
  // Tests choose people by their place here: the second, index 1, is the one shown on the main
  // screen.
  people.Load(R"([{"Id": "00000000-0000-0000-0010-000000000001"},
                  {"Id": "00000000-0000-0000-0010-000000000002", "ShowOnMainScreen": true, "AvatarName": "Face"}])");
  levels.InitializeFrom(
      core::JsonAbstractionSerializer(design.TypeResolver, core::JsonAbstractionSerializer::Form::DesignData));
  levels.Load(R"({"MaxLevel": 9, "NextLevelSumCoefficient": 100})");
  engine::ScopeBuilder b(services.get());
  b.Instance(uiItems).As<IUiItemsManager>();
  b.Instance(localization);
  b.Instance(priceTexts);
  b.Instance(analytics.Manager);
  b.Instance(sceneManager);
  b.Instance(alerts).As<meta::IAlertNotificationManager>();
  b.Instance(notifications).As<meta::IClientNotificationManager>();
  b.Instance(guidelines);
  b.Single<FingerHintManager, UiManager, battle::SceneManager, core::EventManager, items::IItemsManager>();
  b.Instance(people).As<meta::INpcBioDataRepository>();
  b.Instance(quests).As<meta::IQuestDataRepository>();
  b.Instance(design.Templates).As<items::IItemTemplatesRepository>();
  b.Instance(experience).As<meta::IExperienceCalculator>();
  b.Instance(design.Parameters).As<items::IUnclassifiedGameParametersDataRepository>();
  b.Instance(presets).As<items::IItemPresetDataRepository>();
  const auto make = [this](std::string_view address) {
    // Screens are placed below the UI manager's canvas, because Press searches from the manager's
    // object.
    return engine::Instantiate(app.LoadTemplate(address), &uiManager.BaseCanvas().Object());
  };
  engine::SceneObject* split = make("UI/Items/SplitItem");
  // Kept inactive until it is needed, so that Press and searches for active parts pass over it.
  split->SetActive(false);
  b.Instance(*split->FindBelow<SplitItemController>());
  engine::SceneObject* picture = make("UI/ImageInformation");
  picture->SetActive(false);
  b.Instance(*picture->FindBelow<ImageInformationController>());
  engine::SceneObject* levelUpScreen = make("UI/Screens/LevelUpAndQuestCompletedView");
  levelUp = levelUpScreen->FindBelow<LevelUpAndQuestCompletedController>();
  b.Instance(*levelUp);
  questServices = b.Build();
  // The screens are services themselves, so they must exist before the container is built and can
  // receive their own services only afterwards.
  InjectScreen(*questServices, *split);
  InjectScreen(*questServices, *levelUpScreen);
}

std::shared_ptr<meta::QuestData> QuestUiTest::AddQuest(std::vector<std::shared_ptr<meta::QuestObjective>> objectives,
                                                       int32_t missionType) {
  const auto data = std::make_shared<meta::QuestData>();
  data->Id = core::UniqueId::New();
  data->DisplayInfo.MissionType = missionType;
  // Has to run before the quest is added below: the first quest sees an empty list and gets name
  // 1.
  data->LocalizedName = {"Quests", static_cast<int64_t>(quests.all.size()) + 1};
  meta::QuestStageData stage;
  // The quest has a single stage, and -1 refers to no parent.
  stage.ParentStageIndex = -1;
  stage.Objectives.assign(objectives.begin(), objectives.end());
  data->Stages.push_back(std::move(stage));
  // Run hands this list to the factory, so a quest has to be added here before it can run.
  quests.all.push_back(data);
  return data;
}

std::shared_ptr<meta::QuestObjective> QuestUiTest::HandOver(meta::TestTemplate item, int64_t count) {
  const auto objective = std::make_shared<meta::GiveItemObjective>();
  meta::QuestObjective::ReadonlyData data;
  data.TargetProgress = count;
  objective->Data = std::make_shared<meta::QuestObjective::ReadonlyData>(data);
  // Accepts items of this one template, and the target progress above is the number of items to
  // give.
  objective->ItemsFilter =
      std::make_shared<items::ItemTemplateIdFilter>(items::FilterPolicy::WithAny, std::vector{meta::IdOf(item)});
  return objective;
}

meta::QuestPtr QuestUiTest::Run(const meta::QuestDataPtr& data) const {
  // Goes through the compressed initial state, so the quest starts without progress and gets an id
  // apart from that of its data.
  return meta::QuestFactory::CreateQuestFrom(meta::QuestFactory::CreateQuestCompressedInInitialState(*data), quests);
}

bool QuestUiTest::Press(std::string_view button) const {
  for (const ButtonController* each : uiManager.Object().FindAllBelow<ButtonController>()) {
    // Several buttons may share a name, so an unusable one is skipped and the search goes on. The
    // first that is active and interactable is clicked.
    if (each->Object().Name() != button || !each->Object().IsActiveInHierarchy() || !each->IsInteractable()) continue;
    each->Click();
    return true;
  }
  // Finding none is not a failure here, which lets tests use the result to check that something is
  // not offered.
  return false;
}

std::vector<std::string> QuestUiTest::Texts(const engine::SceneObject& root) {
  std::vector<std::string> texts;
  for (const engine::Label* label : root.FindAllBelow<engine::Label>(engine::Search::Active))
    if (!label->Text().empty()) texts.push_back(label->Text());
  return texts;
}

}  // namespace ui
