#include <benchmark/benchmark.h>

#include "items/mailbox/MailboxUtils.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "metatest/TestAccountContext.h"

// Every client at home asks for its letters each minute: with ten times as many it must cost at most eleven times as
// much.
namespace meta {

static void GetMailbox(benchmark::State& state) {
  TestAccount account;
  const std::shared_ptr<AccountContext> context = account.MakeContext();
  for (int64_t i = 0; i < state.range(0); ++i) items::MailboxUtils::AddLetter(account.Mailbox, {});
  for (auto _ : state) benchmark::DoNotOptimize(MailboxManagerUtils::GetMailboxDto(*context));
}
BENCHMARK(GetMailbox)->Arg(50)->Arg(500)->Unit(benchmark::kMicrosecond);

}  // namespace meta
