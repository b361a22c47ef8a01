#include "net/offline/OfflineLoginService.h"

#include "core/values/UniqueId.h"

namespace net {

using engine::Task;

namespace {

template <class T>
Task<T> Done(T value) {
  engine::TaskSource<T> source;
  source.Set(std::move(value));
  return source.GetTask();
}

}  // namespace

Task<ILoginService::LoginResult> OfflineLoginService::LoginWithCustomId(std::string customId, bool) {
  LoginResult result;
  result.EntityToken = std::move(customId);
  result.PlayFabId = core::UniqueId::New().ToString();
  result.EntityTokenExpiration = engine::UtcTime::Max();
  _lastLoginResult = result;
  return Done(std::move(result));
}

Task<ILoginService::LoginResult> OfflineLoginService::Refuse() {
  _lastLoginResult.reset();
  LoginResult result;
  result.Error = "Unknown error";
  result.ErrorCode = LoginErrorCodes::UnknownError;
  return Done(std::move(result));
}

Task<ILoginService::LoginResult> OfflineLoginService::LoginWithFacebook(std::string, bool) {
  return Refuse();
}

Task<ILoginService::LoginResult> OfflineLoginService::LoginWithGooglePlayGamesServices(std::string, bool) {
  return Refuse();
}

Task<ILoginService::LinkAccountCompleted> OfflineLoginService::LinkFacebookAccount(std::string) {
  return Done(LinkAccountCompleted());
}

Task<ILoginService::LinkAccountCompleted> OfflineLoginService::LinkGooglePlayGamesServicesAccount(std::string) {
  return Done(LinkAccountCompleted());
}

Task<ILoginService::CheckLoginLinkResult> OfflineLoginService::CheckLoginLink() {
  return Done(CheckLoginLinkResult::NoLink);
}

}  // namespace net
