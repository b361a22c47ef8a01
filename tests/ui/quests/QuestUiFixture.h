#pragma once

#include "battle/client/loading/SceneManager.h"
#include "battle/client/localization/PriceLocalizationService.h"
#include "meta/experience/OfflineExperienceCalculator.h"
#include "meta/lobby/AlertNotificationManager.h"
#include "meta/notifications/IClientNotificationManager.h"
#include "meta/npcs/NpcBioData.h"
#include "meta/quests/Quest.h"
#include "meta/quests/QuestFactory.h"
#include "net/account/AccountManager.h"
#include "tests/battle/client/QuietAnalytics.h"
#include "tests/net/ScriptedSender.h"
#include "tests/ui/items/ItemsUiFixture.h"
#include "ui/controllers/ButtonController.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/guidance/QuestGuidelineProcessors.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/rewards/LevelUpAndQuestCompletedController.h"
#include "ui/screens/UiElements.h"

namespace ui {

// For tests of screens that show quests. Tests make the quests themselves.
class QuestUiTest : public ItemsUiTest {
 protected:
  // Stands for an account without notifications: the list is null, and marking something as read
  // changes nothing.
  struct NoNotifications final : meta::IClientNotificationManager {
    const meta::AccountNotifications* GetNotifications() const override { return nullptr; }
    void MarkNotificationsAsRead(std::span<const core::UniqueId>) override {}
  };
  struct Quests final : meta::IQuestDataRepository {
    Rows all;
    const Rows& GetAllData() const override { return all; }
    // Both lists are the same one, so the priority is simply the order of the rows in all.
    const Rows& GetAllDataInPriorityOrder() const override { return all; }
    // Finds nothing for any ids; a test that depends on this call needs a real lookup here.
    Rows GetDataByIds(std::span<const core::UniqueId>) const override { return {}; }
    // The id has to be in all, since the result of TryGetData is dereferenced without a check. Use
    // TryGetData or FindData where a quest may be absent.
    const meta::QuestData& GetData(const core::UniqueId& id) const override { return *TryGetData(id); }
    // The owning pointer from FindData is gone when this returns, so the row has to stay in all
    // while the result is in use.
    const meta::QuestData* TryGetData(const core::UniqueId& id) const override { return FindData(id).get(); }
    meta::QuestDataPtr FindData(const core::UniqueId& id) const override {
      const auto row = std::ranges::find(all, id, [](const auto& data) { return data->Id; });
      return row == all.end() ? nullptr : *row;
    }
  };

  QuestUiTest();

  // Adds a quest with these objectives, all in a single stage.
  std::shared_ptr<meta::QuestData> AddQuest(std::vector<std::shared_ptr<meta::QuestObjective>> objectives = {},
                                            int32_t missionType = 0);
  static std::shared_ptr<meta::QuestObjective> HandOver(meta::TestTemplate item, int64_t count);
  meta::QuestPtr Run(const meta::QuestDataPtr& data) const;
  // A task that has finished, for calls that need no time.
  static engine::Task<> Done() { co_return; }
  // Makes a template on the base canvas, with all services.
  template <class T>
  T& ShowWithQuests(std::string_view address) {
    engine::SceneObject* object = engine::Instantiate(app.LoadTemplate(address), &uiManager.BaseCanvas().Object());
    // questServices starts out null and is dereferenced here, so it has to be built before the
    // first template is shown. The search for T comes last and expects to find one.
    InjectScreen(*questServices, *object);
    return *object->FindBelow<T>();
  }
  // Clicks the button. Returns whether the player can see and press it.
  bool Press(std::string_view button) const;
  // The visible texts below the object.
  static std::vector<std::string> Texts(const engine::SceneObject& root);

  meta::TestDesignData& design = meta::TestDesignData::Get();
  Quests quests;
  items::ItemPresetDataRepository presets;
  UiItemsManager uiItems{design.Templates, presets};
  LocalizationHelper localization{design.Templates, design.Foundations};
  battle::PriceLocalizationService priceTexts{*battle::LocalizationConstantsAsset::Instance()};
  net::ScriptedSender<meta::IMetaServiceSender> sender;
  net::ScriptedAuthSender auth;
  net::AccountManager accountManager{design.Equipments, sender, auth, events, [] {}};
  battle::QuietAnalytics analytics{accountManager};
  battle::SceneManager sceneManager;
  NoNotifications notifications;
  meta::AlertNotificationManager alerts{events, notifications};
  UiElementsManager elements{events, uiManager};
  QuestGuidelineProcessorFactory guidelineProcessors{events, alerts};
  QuestGuidelineManager guidelines{events, elements, context, alerts, guidelineProcessors};
  meta::NpcBioDataRepository people;
  meta::LevelProgressSettingsDataRepository levels;  // each level takes 100 points
  meta::OfflineExperienceCalculator experience{levels};
  // Declared below the services, so it is destroyed before them.
  std::unique_ptr<engine::Scope> questServices;
  LevelUpAndQuestCompletedController* levelUp = nullptr;
};

}  // namespace ui
