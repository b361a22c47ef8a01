/*
 * Plays the parts of login, store and backend services with answers that a test sets in advance.
 * Many calls are noted as text in a list that the test can compare. Callbacks go through
 * PostToMain and so don't run inside the call; the test has to run a frame to get them. Some
 * answers are copied during the call and others are read when the callback runs, which decides
 * whether a change in between still counts.
 */
#include "engine/testing/ScriptedServices.h"

#include "engine/tasks/Workers.h"

namespace engine {

void CallList::Note(std::string_view name, std::initializer_list<std::string_view> arguments) {
  std::string call(name);
  call += '(';
  for (std::string_view argument : arguments) {
    // The first argument follows the parenthesis without a comma: Purchase with "1.99" and "EUR"
    // becomes "Purchase(1.99, EUR)".
    if (call.back() != '(') call += ", ";
    call += argument;
  }
  calls.push_back(call + ")");
}

void ScriptedSocialLogin::Initialize(std::function<void()> done) {
  Note("Initialize");
  // The function reads this object in a later frame, so the object must live until then, and
  // `initializes` may still be changed before.
  PostToMain([this, done = std::move(done)] {
    _isInitialized = initializes;
    done();
  });
}

void ScriptedSocialLogin::Login(std::function<void(LoginAnswer)> done) {
  Note("Login");
  PostToMain([this, done = std::move(done)] {
    // The token is set before the callback, which can already use it. It is set whatever the
    // answer says, so a test of a failed login has to choose both.
    _token = tokenAfterLogin;
    done(answer);
  });
}

void ScriptedSocialLogin::Logout() {
  Note("Logout");
  _token.clear();
}

// Only the name is noted; the number and the parameters are dropped.
void ScriptedSocialLogin::Event(std::string_view name, std::optional<float>, const OrderedMap<std::string, AnyValue>&) {
  Note("Event", {name});
}

void ScriptedSocialLogin::Purchase(std::string_view price, std::string_view currency,
                                   const OrderedMap<std::string, std::string>&) {
  Note("Purchase", {price, currency});
}

void ScriptedGamesLogin::SignIn(std::function<void(Status)> done) {
  // Copies the status now, so the callback needs nothing of this object later, and later changes
  // don't affect this call.
  PostToMain([answer = status, done = std::move(done)] { done(answer); });
}

void ScriptedGamesLogin::ServerCode(std::function<void(std::string)> done) {
  PostToMain([answer = code, done = std::move(done)] { done(answer); });
}

void ScriptedStore::StartServices(std::string_view environment, std::function<void(std::string error)> done) {
  Note("StartServices", {environment});
  PostToMain([answer = servicesError, done = std::move(done)] { done(answer); });
}

void ScriptedStore::Initialize(const std::vector<StoreProduct>& products,
                               std::function<void(StoreState state, std::string message)> done) {
  std::string ids;
  // Products with the ids "a" and "b" are noted as "Initialize(a;b)".
  for (const StoreProduct& product : products) ids += (ids.empty() ? "" : ";") + product.id;
  Note("Initialize", {ids});
  PostToMain([answer = state, done = std::move(done)] { done(answer, {}); });
}

std::optional<StoreOffer> ScriptedStore::Offer(std::string_view id) const {
  // An unknown id gives no offer, which is how a test plays a product that the store lacks.
  const StoreOffer* offer = offers.Find(id);
  return offer ? std::optional(*offer) : std::nullopt;
}

// Common part of the three logins, which differ only in the name noted.
void ScriptedLoginBackend::Answer(std::string_view call, std::string_view credential, bool createAccount,
                                  LoginDone done) {
  Note(call, {credential, createAccount ? "create" : "existing"});
  PostToMain([this, done = std::move(done)] {
    // Set before the callback, so that it sees the new state. A failed login also ends an earlier
    // one.
    _isLoggedIn = !login.error;
    done(login);
  });
}

void ScriptedLoginBackend::LoginWithCustomId(std::string_view id, bool createAccount, LoginDone done) {
  Answer("LoginWithCustomId", id, createAccount, std::move(done));
}

void ScriptedLoginBackend::LoginWithSocialToken(std::string_view token, bool createAccount, LoginDone done) {
  Answer("LoginWithSocialToken", token, createAccount, std::move(done));
}

void ScriptedLoginBackend::LoginWithGamesCode(std::string_view code, bool createAccount, LoginDone done) {
  Answer("LoginWithGamesCode", code, createAccount, std::move(done));
}

void ScriptedLoginBackend::LinkSocial(std::string_view token, LinkDone done) {
  Note("LinkSocial", {token});
  // LinkGames answers with the same linkError, so a test that needs different results must change
  // it between the calls.
  PostToMain([answer = linkError, done = std::move(done)] { done(answer); });
}

void ScriptedLoginBackend::LinkGames(std::string_view code, LinkDone done) {
  Note("LinkGames", {code});
  PostToMain([answer = linkError, done = std::move(done)] { done(answer); });
}

void ScriptedLoginBackend::AccountInfo(std::function<void(Account)> done) {
  PostToMain([answer = account, done = std::move(done)] { done(answer); });
}

}  // namespace engine
