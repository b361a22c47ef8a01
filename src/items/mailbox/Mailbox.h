#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "items/data/LetterDescription.h"

namespace engine {
class Logger;
}

namespace items {

// A reward in a letter, which the player can take.
class ILetterReward {
 public:
  ENGINE_INTERFACE(ILetterReward)
  virtual bool HasRewards() const = 0;   // whether any reward is left
  virtual int32_t GetCount() const = 0;  // the number of rewards left
};

// A letter in a mailbox. Copies of a letter share its rewards.
struct Letter {
  ENGINE_RECORD(Letter)
  core::UniqueId Id;
  std::optional<items::LetterDescription> LetterDescription;
  engine::UtcTime SendingTimeUtc;
  std::optional<engine::UtcTime> ReadTimeUtc;
  int32_t InitialRewardsCount = 0;  // the number of rewards when the letter was sent
  std::vector<std::shared_ptr<ILetterReward>> Rewards;

  // The letter's first reward of that class.
  template <class T>
  T* GetReward() const {
    for (const auto& reward : Rewards)
      if (auto* found = engine::As<T>(reward.get())) return found;
    return nullptr;
  }

  bool IsRead() const { return ReadTimeUtc.has_value(); }
  bool WasRewards() const { return InitialRewardsCount != 0; }
  bool HasRewards() const;
  bool IsIntactRewards() const;  // whether no reward was taken yet
  bool IsRewardsExpires() const;
  // Whether the letter is in the trash: all rewards were taken, or have expired.
  bool IsDeleted() const { return IsRewardsExpires() || (WasRewards() && !HasRewards()); }
  // When the letter is removed from the mailbox.
  engine::UtcTime CalculateExpirationTimeUtc() const;
  // When the letter's rewards expire; nothing if they never do.
  std::optional<engine::UtcTime> CalculateDeleteTimeUtc() const;
};

struct MailboxDto {
  ENGINE_RECORD(MailboxDto)
  core::UniqueId Id;
  std::vector<Letter> Letters;
};

// The letters of an account, oldest first.
class Mailbox {
 public:
  Mailbox() = default;
  explicit Mailbox(MailboxDto dto) : _dto(std::move(dto)) {}

  const core::UniqueId& Id() const { return _dto.Id; }
  auto begin() const { return _dto.Letters.begin(); }
  auto end() const { return _dto.Letters.end(); }
  const MailboxDto& GetDto() const { return _dto; }

  size_t Count() const { return _dto.Letters.size(); }
  size_t TrashCount() const;
  size_t InboxCount() const { return Count() - TrashCount(); }
  // Null when the mailbox has no such letter.
  const Letter* GetLetter(const core::UniqueId& letterId) const;
  bool ContainsLetter(const core::UniqueId& letterId) const { return GetLetter(letterId); }

  void AddLetter(Letter letter) { _dto.Letters.push_back(std::move(letter)); }
  void DeleteLetter(const core::UniqueId& letterId);
  void MarkLetterAsRead(const core::UniqueId& letterId, engine::UtcTime readTimeUtc);
  // Marks the letter only once: false when there is no such letter, or when it was read before.
  bool TryMarkLetterAsRead(const core::UniqueId& letterId, engine::UtcTime readTimeUtc, const engine::Logger& logger);
  // False when no letter has expired.
  bool DeleteExpiredLetters(engine::UtcTime utcNow);

 private:
  MailboxDto _dto;
};

}  // namespace items
