/*
 * Names the link results for the type description and judges whether a login worked and its token
 * can still be used.
 */
#include "net/login/ILoginService.h"

#include "core/time/DateTimeUtils.h"
#include "engine/base/Text.h"
#include "engine/types/TypeBuilder.h"

namespace net {

void Describe(engine::TypeBuilder<ILoginService::CheckLoginLinkResult>& t) {
  using Result = ILoginService::CheckLoginLinkResult;
  t.Value("NoLink", Result::NoLink)
      .Value("UnknownError", Result::UnknownError)
      .Value("UnknownExternalLoginProvider", Result::UnknownExternalLoginProvider)
      .Value("LinkedWithFacebook", Result::LinkedWithFacebook)
      .Value("LinkedWithGooglePlayGamesServices", Result::LinkedWithGooglePlayGamesServices);
}

bool ILoginService::LoginResult::IsSuccess() const {
  // A blank error text counts as no error, but a set ErrorCode always means failure.
  return engine::TrimBlanks(Error.value_or("")).empty() && !ErrorCode;
}

bool ILoginService::LoginResult::IsUpToDate() const {
  // Without an expiration the answer is false, as with exactly 5 minutes left.
  return EntityTokenExpiration && *EntityTokenExpiration - core::DateTimeUtils::UtcNow() > MinTokenDuration;
}

}  // namespace net
