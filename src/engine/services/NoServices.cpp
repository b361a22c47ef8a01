// The ports of a program without outside services. Callers that wait for an answer get it in a later frame, as from a
// real service.

#include "engine/services/Attribution.h"
#include "engine/services/CrashReporter.h"
#include "engine/services/GamesLogin.h"
#include "engine/services/Latency.h"
#include "engine/services/LoginBackend.h"
#include "engine/services/RewardedAds.h"
#include "engine/services/SocialLogin.h"
#include "engine/services/Store.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/tasks/Workers.h"

namespace engine {

namespace {

// Code 0 equals none of the constants in BackendError, so callers that handle those codes don't
// mistake it for one.
const BackendError kNotAvailable{0, "not available"};

// Args are deduced from the callback alone, so the answers convert to its parameter types. `done`
// must not be empty: calling an empty std::function throws, here only in the later frame.
template <class... Args>
void AnswerLater(std::function<void(Args...)> done, std::type_identity_t<Args>... args) {
  // The closure owns the callback and the answers, because the caller's variables are gone when it
  // runs.
  PostToMain([done = std::move(done), ... args = std::move(args)] { done(args...); });
}

// Raises an event in the next frame, unless its owner has ended by then.
template <class Owner, class Raise>
Task<> RaiseLater(Owner&, Raise raise) {
  // `raise` is a parameter by value, so it lives in the coroutine's frame across this wait. It
  // captures the owner's `this`, which is why the owners call EndTasks in their destructors.
  co_await NextFrame();
  raise();
}

}  // namespace

Task<bool> NoCrashReporter::Prepare() {
  co_return false;
}

void NoRewardedAds::Initialize() {
  RaiseLater(*this, [this] { Initialized.Raise(false); });
}

void NoRewardedAds::Show(std::string_view unit) {
  // The unit is copied because the caller's characters need not last until the next frame.
  RaiseLater(*this, [this, unit = std::string(unit)] { DisplayFailed.Raise(unit); });
}

void NoSocialLogin::Initialize(std::function<void()> done) {
  AnswerLater(std::move(done));
}

void NoSocialLogin::Login(std::function<void(LoginAnswer)> done) {
  // The error must have a text, since an empty one means that the player cancelled.
  AnswerLater(std::move(done), LoginAnswer{kNotAvailable.text, {}});
}

void NoGamesLogin::SignIn(std::function<void(Status)> done) {
  AnswerLater(std::move(done), Status::Failed);
}

void NoGamesLogin::ServerCode(std::function<void(std::string)> done) {
  AnswerLater(std::move(done), std::string());
}

void NoStore::StartServices(std::string_view, std::function<void(std::string error)> done) {
  // Reports success, so the caller goes on to Initialize and learns there that purchasing is
  // unavailable.
  AnswerLater(std::move(done), std::string());
}

void NoStore::Initialize(const std::vector<StoreProduct>&,
                         std::function<void(StoreState state, std::string message)> done) {
  AnswerLater(std::move(done), StoreState::PurchasingUnavailable, kNotAvailable.text);
}

void NoStore::Buy(std::string_view id) {
  RaiseLater(*this, [this, id = std::string(id)] { Failed.Raise(id, PurchaseFailure::Other, kNotAvailable.text); });
}

void NoLoginBackend::Refuse(LoginDone done) {
  Login login;
  login.error = kNotAvailable;
  AnswerLater(std::move(done), std::move(login));
}

// Also answers LinkGames, which passes its code on to this function.
void NoLoginBackend::LinkSocial(std::string_view, LinkDone done) {
  AnswerLater(std::move(done), std::optional(kNotAvailable));
}

void NoLoginBackend::AccountInfo(std::function<void(Account)> done) {
  AnswerLater(std::move(done), Account{{}, {}, kNotAvailable});
}

Task<LatencyResult> NoLatency::Measure(OrderedMap<std::string, std::string>, int, int, int) {
  // `regions` stays empty; only the error of the whole result is set.
  LatencyResult result;
  result.error = LatencyError::NoResult;
  result.message = kNotAvailable.text;
  co_return result;
}

}  // namespace engine
