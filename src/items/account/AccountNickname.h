#pragma once

#include <optional>
#include <string>

#include "core/values/LocalizedReference.h"
#include "engine/types/TypeInfo.h"

namespace items {

struct AccountNickname;

// A nickname, as the data of an item stores it.
struct AccountNicknameCompressedData {
  ENGINE_RECORD(AccountNicknameCompressedData)
  std::optional<std::string> Fun;
  std::optional<core::LocalizedReferenceCompressedData> Fin;
  std::optional<core::LocalizedReferenceCompressedData> Lan;

  AccountNickname GetUncompressed() const;
};

// Players have a full name that they chose; bots have a first and a last name, which are translated.
struct AccountNickname {
  ENGINE_RECORD(AccountNickname)
  std::optional<std::string> FullName;
  core::LocalizedReference FirstName;
  core::LocalizedReference LastName;

  AccountNicknameCompressedData GetCompressed() const;

  friend bool operator==(const AccountNickname&, const AccountNickname&) = default;
};

}  // namespace items
