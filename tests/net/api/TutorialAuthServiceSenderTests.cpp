/*
 * Walks one TutorialAuthServiceSender through a battle session: login, session start, session end
 * and the status requests in between. The sender answers from the quest repository and the loadout
 * that the test hands in, so the expected values come from those two and from the login response.
 * The login comes first, because its account id is what the token and the session answer are
 * compared with.
 */
#include <gtest/gtest.h>

#include "core/config/ConfigVarManager.h"
#include "core/serial/JwtPayload.h"
#include "engine/base/Error.h"
#include "engine/testing/TestFrames.h"
#include "meta/Register.h"
#include "meta/api/GameSessionApi.h"
#include "net/api/TutorialAuthServiceSender.h"

namespace net {

namespace {

struct Loadout final : items::ITutorialEquipmentDataRepository {
  // The id is made once per object, so the test can look for the same one in the session answer.
  items::EquipmentData data{.Id = core::UniqueId::New()};
  const items::EquipmentData& GetData() const override { return data; }
};

// Needs no frame in between: each answer is there when Send returns.
template <class TRequest>
typename TRequest::Response Ask(meta::IServiceSender& sender, TRequest request) {
  return sender.Send(std::move(request)).Result();
}

}  // namespace

TEST(TutorialAuthServiceSender, AnswersABattleServer) {
  engine::TestFrames frames;
  core::ConfigVarManager vars;
  meta::RegisterConfigVars(vars);
  const core::TypeResolver types;
  const Loadout loadout;
  meta::QuestDataRepository quests;
  quests.InitializeFrom(core::JsonAbstractionSerializer(types));
  ASSERT_TRUE(quests.Load("[]"));
  TutorialAuthServiceSender sender(quests, loadout, types);
  // A login as a session server leaves the sender logged out; the account login below changes
  // that.
  sender.LoginAsSessionServer("any");
  EXPECT_FALSE(sender.IsLoggedIn());

  const meta::LoginResponse login = sender.Login(meta::LoginRequest()).Result();
  EXPECT_TRUE(sender.IsLoggedIn());
  EXPECT_EQ(core::JwtPayloadUtils::ParseToken(sender.GetLastToken(), core::JsonAbstractionSerializer(types))->AccountId,
            login.AccountId);
  EXPECT_EQ(sender.GetLastTokenUpdatedAtUtc(), engine::UtcTime::Max());

  meta::AccountStartedSessionApi::Request started;
  started.AccountId = login.AccountId;
  const auto account = Ask(sender, started);
  EXPECT_EQ(account.AccountDto.AccountId, login.AccountId);
  EXPECT_EQ(account.EquipmentDto.Id, loadout.data.Id);
  EXPECT_EQ(account.AccountQuests.ActiveQuests.size(), 1u) << "an empty quest, since the design data has no quest";

  meta::AccountFinishedSessionApi::Request finished;
  finished.Parameter.EarnedExperience.TotalEarnedExperience = 1000;
  // 1000 points were earned, yet the new experience equals the one from the session start, so this
  // sender doesn't add them up.
  EXPECT_EQ(Ask(sender, finished).UpdateExperienceResult->NewExperience, account.AccountDto.ExperienceDto);
  EXPECT_TRUE(Ask(sender, meta::AccountConnectedToSessionApi::Request()).Success);
  EXPECT_FALSE(Ask(sender, meta::CheckAccountCanceledSessionApi::Request()).IsCancelationRequested);
  EXPECT_FALSE(Ask(sender, meta::SessionFinishedApi::Request()).ErrorInfo);
  // A request without an answer throws from Send itself, before there is a Result to read.
  EXPECT_THROW(sender.Send(meta::ResetAccountRequest()), engine::Error);
}

}  // namespace net
