#include "engine/services/GamesLogin.h"
#include "engine/services/LoginBackend.h"
#include "engine/services/RewardedAds.h"
#include "engine/services/SocialLogin.h"
#include "engine/services/Store.h"
#include "engine/tasks/TaskHost.h"

namespace engine {
namespace {

TEST(NoServices, AnswerOnceInALaterFrame) {
  OrderedMap<std::string, int> answers;
  // The name is copied into the callback, which runs long after this call; answers is shared by
  // reference.
  const auto count = [&](std::string name) { return [&answers, name](auto&&...) { ++answers[name]; }; };
  auto frame = [number = uint64_t{0}]() mutable {
    tasks::BeginFrame({++number});
    tasks::ResumeFrameWaits();
  };
  // The requests are made within a frame that has already begun.
  frame();

  NoGamesLogin games;
  games.SignIn(count("SignIn"));
  games.ServerCode(count("ServerCode"));
  NoSocialLogin social;
  social.Initialize(count("Initialize social"));
  social.Login(count("Login social"));
  NoStore store;
  store.StartServices("production", count("StartServices"));
  store.Initialize({}, count("Initialize store"));
  // Buy takes no callback, so its answer is counted through the event.
  const Subscription failed = store.Failed.Subscribe(count("Buy"));
  store.Buy("gold");
  NoLoginBackend backend;
  backend.LoginWithCustomId("a", true, count("LoginWithCustomId"));
  backend.LoginWithSocialToken("a", true, count("LoginWithSocialToken"));
  backend.LoginWithGamesCode("a", true, count("LoginWithGamesCode"));
  backend.LinkSocial("a", count("LinkSocial"));
  backend.LinkGames("a", count("LinkGames"));
  backend.AccountInfo(count("AccountInfo"));
  NoRewardedAds ads;
  const Subscription initialized = ads.Initialized.Subscribe(count("Initialize ads"));
  const Subscription notDisplayed = ads.DisplayFailed.Subscribe(count("Show"));
  ads.Initialize();
  ads.Show("unit");
  EXPECT_TRUE(answers.IsEmpty());

  // More frames than one, so that a repeated answer would show as a count above 1.
  for (int i = 0; i < 3; ++i) frame();
  EXPECT_EQ(answers.Count(), 15u);
  for (const auto& [name, times] : answers) EXPECT_EQ(times, 1) << name;
  tasks::EndFrames();
}

}  // namespace
}  // namespace engine
