/*
 * Registers a name for each tab of the shelter's screen, so that the type system can match names
 * with values.
 */
#include "meta/state/ShelterTabId.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

// Nothing ties this list to the enum: a new tab compiles without a line here, but then has no
// registered name. NullTab is registered like the others.
void Describe(engine::TypeBuilder<ShelterTabId>& t) {
  using enum ShelterTabId;
  t.Value("Inventory", Inventory);
  t.Value("Repair", Repair);
  t.Value("Service", Service);
  t.Value("System", System);
  t.Value("Shop", Shop);
  t.Value("Orders", Orders);
  t.Value("Craft", Craft);
  t.Value("Mailbox", Mailbox);
  t.Value("GlobalMap", GlobalMap);
  t.Value("Build", Build);
  t.Value("Recon", Recon);
  t.Value("AllCraft", AllCraft);
  t.Value("MoveItemsToStorage", MoveItemsToStorage);
  t.Value("Workbench", Workbench);
  t.Value("Social", Social);
  t.Value("BodyPartsTuning", BodyPartsTuning);
  t.Value("Market", Market);
  t.Value("Friends", Friends);
  t.Value("Daily", Daily);
  t.Value("Contracts", Contracts);
  t.Value("Customization", Customization);
  t.Value("BattlePass", BattlePass);
  t.Value("NullTab", NullTab);
}

}  // namespace meta
