#pragma once

#include <string>
#include <vector>

#include "engine/base/Clock.h"
#include "engine/base/Event.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/npcs/NpcBioData.h"

namespace core {
class EventManager;
}
namespace meta {
class IMetaServiceSender;
}
namespace net {
class AccountManager;
}

namespace battle {

namespace MailboxTexts {

// As it reads now. Senders that nobody knows give an error in the log.
std::string GetSenderName(const items::IRewardText* senderName,
                          const meta::INpcBioDataRepository& npcBioDataRepository);

}  // namespace MailboxTexts

// The player's letters on the client. Asks the meta side every minute for new ones, and at once when something may have
// sent one. Letters that are here already stay as the client has them.
class MailboxManager final : public meta::IMailboxChecker, public engine::ITickable, public engine::TaskOwner {
 public:
  // All arguments have to outlive the manager.
  MailboxManager(meta::IMetaServiceSender& metaServiceSender, core::EventManager& eventManager,
                 net::AccountManager& accountManager);
  ~MailboxManager() override;

  // Call it with the mailbox that was loaded for the shelter. Before that, no letters are requested.
  void Initialize(items::MailboxDto mailboxDto);
  void Tick() override;

  items::Mailbox& GetMailbox() { return _mailbox; }
  void MarkLetterAsRead(const core::UniqueId& letterId);
  bool IsRewardTakenOrRemoved(const core::UniqueId& originId) const override;

  // Events for screens.
  engine::Event<const items::Letter&> OnNewLetterReceived;
  engine::Event<const core::UniqueId&> OnLetterDeleted;

 private:
  void RefreshMailbox();
  engine::Task<> RequestMailbox();
  engine::Task<> ReportAsRead(core::UniqueId letterId);
  void UpdateMailboxFromDto(const items::MailboxDto& newMailbox);
  void SendNotifications(const std::vector<core::UniqueId>& letterIds) const;

  meta::IMetaServiceSender& _metaServiceSender;
  core::EventManager& _eventManager;
  net::AccountManager& _accountManager;
  items::Mailbox _mailbox;
  bool _canUpdate = false;
  engine::Stopwatch _sinceRefresh;
};

}  // namespace battle
