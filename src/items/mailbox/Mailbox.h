#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "items/data/LetterDescription.h"

namespace items {

// Something that the player takes out of a letter.
class ILetterReward {
 public:
  ENGINE_INTERFACE(ILetterReward)
  virtual bool HasRewards() const = 0;   // whether anything is left
  virtual int32_t GetCount() const = 0;  // how much
};

// A letter in a mailbox. Copies share the rewards.
struct Letter {
  ENGINE_RECORD(Letter)
  core::UniqueId Id;
  std::optional<items::LetterDescription> LetterDescription;
  engine::UtcTime SendingTimeUtc;
  std::optional<engine::UtcTime> ReadTimeUtc;
  int32_t InitialRewardsCount = 0;
  std::vector<std::shared_ptr<ILetterReward>> Rewards;
};

struct MailboxDto {
  ENGINE_RECORD(MailboxDto)
  core::UniqueId Id;
  std::vector<Letter> Letters;
};

// An account's letters, oldest first.
class Mailbox {
 public:
  Mailbox() = default;
  explicit Mailbox(MailboxDto dto) : _dto(std::move(dto)) {}

  const core::UniqueId& Id() const { return _dto.Id; }
  auto begin() const { return _dto.Letters.begin(); }
  auto end() const { return _dto.Letters.end(); }
  const MailboxDto& GetDto() const { return _dto; }

 private:
  MailboxDto _dto;
};

}  // namespace items
