#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "engine/types/TypeInfo.h"

namespace items {

// A text of a letter: the sender or the message.
class IRewardText {
 public:
  ENGINE_INTERFACE(IRewardText)
  // The one for no text. Whether a text is empty is told by its class, not by what it holds.
  static const std::shared_ptr<const IRewardText>& Empty();
};

using RewardTextPtr = std::shared_ptr<const IRewardText>;

// Shown as it is.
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

// The name of that character.
class NpcReferenceRewardText final : public IRewardText {
 public:
  ENGINE_TYPE(NpcReferenceRewardText)
  core::UniqueId NpcBioId;
};

// What a letter says and how long it lives, in seconds from its sending.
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
