#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "engine/types/TypeInfo.h"

namespace items {

// The sender or the message of a letter.
class IRewardText {
 public:
  ENGINE_INTERFACE(IRewardText)
  // The value for no text. A text is empty if it is an EmptyRewardText, not if its string is empty.
  static const std::shared_ptr<const IRewardText>& Empty();
};

using RewardTextPtr = std::shared_ptr<const IRewardText>;

// A text that isn't translated.
class StringRewardText : public IRewardText {
 public:
  ENGINE_TYPE(StringRewardText)
  std::string Text;
};

class EmptyRewardText final : public StringRewardText {
 public:
  ENGINE_TYPE(EmptyRewardText)
};

class LocalizedReferenceRewardText final : public IRewardText {
 public:
  ENGINE_TYPE(LocalizedReferenceRewardText)
  core::LocalizedReference Text;
};

// The name of a non-player character.
class NpcReferenceRewardText final : public IRewardText {
 public:
  ENGINE_TYPE(NpcReferenceRewardText)
  core::UniqueId NpcBioId;
};

// The texts of a letter, and its lifetime in seconds after it was sent.
struct LetterDescription {
  ENGINE_RECORD(LetterDescription)
  RewardTextPtr From = IRewardText::Empty();
  RewardTextPtr Message = IRewardText::Empty();
  std::optional<int32_t> ExpiresAfterSending;         // absent for the usual time
  std::optional<int32_t> RewardsExpiresAfterSending;  // absent for never
  bool IgnoresPartialWipe = false;

  bool IsEmpty() const;
};

}  // namespace items
