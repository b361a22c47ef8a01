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
  int32_t InitialRewardsCount = 0;  // how much there was to take when it was sent
  std::vector<std::shared_ptr<ILetterReward>> Rewards;

  // The first of that kind.
  template <class T>
  T* GetReward() const {
    for (const auto& reward : Rewards)
      if (auto* found = engine::As<T>(reward.get())) return found;
    return nullptr;
  }

  bool IsRead() const { return ReadTimeUtc.has_value(); }
  bool WasRewards() const { return InitialRewardsCount != 0; }
  bool HasRewards() const;
  bool IsIntactRewards() const;  // nothing was taken yet
  bool IsRewardsExpires() const;
  // In the trash: all was taken, or it is too late to take anything.
  bool IsDeleted() const { return IsRewardsExpires() || (WasRewards() && !HasRewards()); }
  // When it leaves the mailbox.
  engine::UtcTime CalculateExpirationTimeUtc() const;
  // When its rewards expire, if they do.
  std::optional<engine::UtcTime> CalculateDeleteTimeUtc() const;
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

  size_t Count() const { return _dto.Letters.size(); }
  size_t TrashCount() const;
  size_t InboxCount() const { return Count() - TrashCount(); }
  // Null when there is no such letter.
  const Letter* GetLetter(const core::UniqueId& letterId) const;
  bool ContainsLetter(const core::UniqueId& letterId) const { return GetLetter(letterId); }

  void AddLetter(Letter letter) { _dto.Letters.push_back(std::move(letter)); }
  void DeleteLetter(const core::UniqueId& letterId);
  void MarkLetterAsRead(const core::UniqueId& letterId, engine::UtcTime readTimeUtc);
  // The same, but only once: false when there is no such letter or it was read before.
  bool TryMarkLetterAsRead(const core::UniqueId& letterId, engine::UtcTime readTimeUtc, const engine::Logger& logger);
  // Whether there were any.
  bool DeleteExpiredLetters(engine::UtcTime utcNow);

 private:
  MailboxDto _dto;
};

}  // namespace items
