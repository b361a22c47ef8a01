#include "GameEntryFixture.h"
#include "app/client/LoginManager.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "core/events/EventManager.h"
#include "core/prefs/AccountPreferences.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Vector.h"
#include "items/containers/IItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "meta/account/Account.h"
#include "meta/account/LoginEvents.h"
#include "ui/rewards/LevelUpAndQuestCompletedController.h"
#include "ui/shelter/ModulesUiController.h"

namespace app {

using items::EquipmentSlotType;

class HomeTest : public GameEntryTest {
 protected:
  void ComeHome(const Settings& settings = {}) {
    Start({"--client"}, "Scenes/Logo.scene", settings);
    ASSERT_TRUE(StepUntilHome()) << log.Text();
  }
  void Wait(int frames) {
    for (int i = 0; i < frames; ++i) host.Step(0.05);
  }
  void Press(const char* key) {
    for (const bool isDown : {true, false}) {
      host.Key(key, isDown);
      Wait(5);
    }
  }
};

TEST_F(HomeTest, TheFigureWearsWhatThePlayerPutsOn) {
  ComeHome();
  engine::World& world = Client().World();
  const engine::Entity character = battle::BattleSessionAccessPoint::Find(world)->GetPlayerEntity(0);
  const auto* clothes = battle::FindCompanion(world, character)->Find<battle::EquipmentVisualController>();
  const auto helmet = [&] { return clothes->GetAttachedVisualFromSlot(EquipmentSlotType::Helmet); };
  ASSERT_FALSE(helmet());

  auto& modules = *engine::FindInScenes<ui::ModulesUiController>(engine::Search::All);
  modules.EnterShelterModule({.TabName = meta::ShelterTabId::Mailbox});
  Wait(20);
  items::Equipment& equipment = *Client().Account().GetEquipment();
  items::IItemsContainer& stash = *Client().Account().GetInventory();
  const int32_t slot = equipment.GetSlotTypeIndex(EquipmentSlotType::Helmet);
  items::Item* inStash = nullptr;
  for (items::Item& item : stash.GetItems(true))
    if (equipment.CanEquipItem(item, slot)) inStash = &item;
  ASSERT_TRUE(inStash);
  const items::ItemPtr taken = inStash->Parent()->Container()->RemoveItem(inStash->Id());
  ASSERT_TRUE(equipment.EquipItem(*taken, slot));
  Client().EventManager().Publish(items::ContainerChangedEventArgs(equipment.Id()));
  Wait(20);
  modules.CloseShelterModule();
  EXPECT_TRUE(StepUntil(helmet)) << log.Text();
}

TEST_F(HomeTest, EscapeClosesTheScreenInFrontOnly) {
  ComeHome();
  auto& modules = *engine::FindInScenes<ui::ModulesUiController>(engine::Search::All);
  modules.EnterShelterModule({.TabName = meta::ShelterTabId::Mailbox});
  Wait(20);
  auto& reward = *engine::FindInScenes<ui::LevelUpAndQuestCompletedController>(engine::Search::All);
  for (const bool isCovered : {true, false}) {
    reward.SetVisible(isCovered);
    Wait(20);
    Press("<Keyboard>/escape");
    EXPECT_EQ(modules.IsTabBarVisible(), isCovered);
  }
}

TEST_F(HomeTest, TheMerchantLeavesWhenHerShopCloses) {
  ComeHome();
  const battle::BattleSession& session = *battle::BattleSessionAccessPoint::Find(Client().World());
  engine::Entity merchant;
  const auto isThere = [&] {
    session.TraversePlayers([&](const battle::BattleSession::Player& player) {
      if (player.Entity && player.Entity != session.GetPlayerEntity(0)) merchant = player.Entity;
    });
    return static_cast<bool>(merchant);
  };
  ASSERT_TRUE(StepUntil(isThere)) << log.Text();
  const auto place = [&] { return PoseOf(Client().World(), merchant).position; };
  Wait(40);
  const engine::Vec3 table = place();
  const auto passHours = [&](int hours) {
    for (int i = 0; i < hours; ++i) {
      host.Step(3600);
      Wait(20);
    }
  };
  passHours(21);
  EXPECT_LT(Distance(place(), table), 0.1f) << "the shop is still open";
  passHours(1);
  const engine::Vec3 behindTheCurtain = {4.4f, 0, -4.4f};
  EXPECT_TRUE(StepUntil([&] { return Distance(place(), behindTheCurtain) < 0.2f; })) << place().x << log.Text();
}

TEST_F(HomeTest, LinkedPlayersFindTheirAccountAgain) {
  ComeHome({{"offline.facebook_manager.user_cancel_login", "true"}});
  const core::UniqueId accountId = Client().AccountId();
  using enum core::ExternalLoginProvider;
  const auto link = [&] {
    meta::ConnectExternalLoginProviderClickedEventArgs clicked;
    clicked.ExternalLoginProvider = Facebook;
    Client().EventManager().Publish(clicked);
    Wait(20);
    EXPECT_EQ(Client().Account().ExternalLoginProvider, core::AccountPreferences::Shared().GetLoginType());
    return Client().Account().ExternalLoginProvider;
  };
  EXPECT_EQ(link(), None) << "cancelled";
  configuration->ConfigVars().Get("offline.facebook_manager.user_cancel_login")->SetValue("false");
  EXPECT_EQ(link(), Facebook) << log.Text();

  log.Clear();
  Client().CurrentScope().Get<LoginManager>().Relogin();
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  EXPECT_TRUE(HasLogged("Trying to Login with Facebook"));
  EXPECT_EQ(Client().AccountId(), accountId);
}

}  // namespace app
