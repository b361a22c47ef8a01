/*
 * Maps status numbers to names through a fixed table and falls back to the digits of the number.
 */
#include <string>
#include <string_view>
#include <utility>

#include "engine/io/HttpClient.h"

namespace engine {

// A number missing from the table comes back as decimal text: 418 becomes "418", and the 0 of a
// response that has no status yet becomes "0". The result is therefore not empty for any status.
std::string HttpResponse::StatusName() const {
  // The names have no blanks, and some differ from the usual reason phrases: 302 is "Redirect"
  // instead of "Found". Code that compares the result must use these spellings.
  static constexpr std::pair<int, std::string_view> kNames[] = {
      {100, "Continue"},
      {101, "SwitchingProtocols"},
      {102, "Processing"},
      {103, "EarlyHints"},
      {200, "OK"},
      {201, "Created"},
      {202, "Accepted"},
      {203, "NonAuthoritativeInformation"},
      {204, "NoContent"},
      {205, "ResetContent"},
      {206, "PartialContent"},
      {207, "MultiStatus"},
      {208, "AlreadyReported"},
      {226, "IMUsed"},
      {300, "Ambiguous"},
      {301, "Moved"},
      {302, "Redirect"},
      {303, "RedirectMethod"},
      {304, "NotModified"},
      {305, "UseProxy"},
      {306, "Unused"},
      {307, "TemporaryRedirect"},
      {308, "PermanentRedirect"},
      {400, "BadRequest"},
      {401, "Unauthorized"},
      {402, "PaymentRequired"},
      {403, "Forbidden"},
      {404, "NotFound"},
      {405, "MethodNotAllowed"},
      {406, "NotAcceptable"},
      {407, "ProxyAuthenticationRequired"},
      {408, "RequestTimeout"},
      {409, "Conflict"},
      {410, "Gone"},
      {411, "LengthRequired"},
      {412, "PreconditionFailed"},
      {413, "RequestEntityTooLarge"},
      {414, "RequestUriTooLong"},
      {415, "UnsupportedMediaType"},
      {416, "RequestedRangeNotSatisfiable"},
      {417, "ExpectationFailed"},
      {421, "MisdirectedRequest"},
      {422, "UnprocessableEntity"},
      {423, "Locked"},
      {424, "FailedDependency"},
      {426, "UpgradeRequired"},
      {428, "PreconditionRequired"},
      {429, "TooManyRequests"},
      {431, "RequestHeaderFieldsTooLarge"},
      {451, "UnavailableForLegalReasons"},
      {500, "InternalServerError"},
      {501, "NotImplemented"},
      {502, "BadGateway"},
      {503, "ServiceUnavailable"},
      {504, "GatewayTimeout"},
      {505, "HttpVersionNotSupported"},
      {506, "VariantAlsoNegotiates"},
      {507, "InsufficientStorage"},
      {508, "LoopDetected"},
      {510, "NotExtended"},
      {511, "NetworkAuthenticationRequired"},
  };
  // The first match wins. Each number occurs once, so the order of the table doesn't affect the
  // result, but a second entry for a number would be ignored.
  for (const auto& [number, name] : kNames)
    if (number == status) return std::string(name);
  return std::to_string(status);
}

}  // namespace engine
