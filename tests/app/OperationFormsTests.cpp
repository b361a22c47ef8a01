/*
 * Checks the binary form of the registered operations against two tables of lengths, and sends
 * filled operations through the serializer and back. The first test walks the types derived from
 * AbstractOperation, picks a table by who can send the operation and compares the lengths; a type
 * that isn't in its table has to report -1. Fill, FillFields and FillPointer call one another
 * along the type descriptions, so that nested values are written and read, too. The second test
 * holds the first bytes of a few messages fixed. Both call RegisterTypes before they use an
 * operation.
 */
#include <algorithm>
#include <map>
#include <string_view>

#include <gtest/gtest.h>

#include "app/Types.h"
#include "core/serial/Serializer.h"
#include "core/wire/AbstractOperation.h"
#include "engine/base/Error.h"
#include "engine/types/FieldInfo.h"
#include "engine/types/TypeRegistry.h"
#include "items/operations/body/RepairBodyContinuousOperation.h"
#include "items/operations/moving/StackItemsOperation.h"
#include "items/operations/repair/RestoreConditionContinuousOperation.h"
#include "meta/operations/MoveItemsToInventoryOperation.h"

// Lists the operations that travel between clients and battle servers, with their numbers of elements and their
// senders. Different versions have to agree on them. All other operations are for the meta side.
namespace app {

namespace {

using Lengths = std::map<std::string_view, int>;

// The keys are type id texts, and the numbers are what MsgPackCount has to return. 0 is a valid
// length: ApplySelfKill has no elements but is still written and read back, while -1 means that a
// type has no such form.
const Lengths kFromClients = {
    {"AddItemOperation", 8},
    {"ApplySelfDamage", 4},
    {"ApplySelfKill", 0},
    {"AutoShootToggleOperation", 2},
    {"BuyItemInSessionOperationRequest", 6},
    {"CancelContinuousItemOperationRequest", 2},
    {"ClientObjectiveProgressConfirmationMessage", 0},
    {"DissectItemContinuousOperation", 4},
    {"DropItemOperation", 5},
    {"EquipItemOperation", 8},
    {"GoInBattleRequest", 1},
    {"InspectItemsContainerContinuousOperation", 4},
    {"InspectItemsContainerRequest", 3},
    {"ItemUpdateRequest", 1},
    {"LoadCartridgesContinuousOperation", 5},
    {"LoadCartridgesOperation", 5},
    {"MoveStackableItemOperation", 6},
    {"OpenShopContinuousOperation", 4},
    {"PickupPredictedItemOperation", 8},
    {"PlaceItemRequest", 5},
    {"PlayerReadNotificationsMessage", 1},
    {"RefreshItemsContainerRequest", 1},
    {"RepairBodyContinuousOperation", 8},
    {"RepairBodyPartItemOperationRequest", 4},
    {"RestoreConditionContinuousOperation", 5},
    {"RestoreConditionOperation", 5},
    {"SplitItemOperationRequest", 4},
    {"SprintSettingsChangeOperation", 1},
    {"StackItemsOperation", 5},
    {"StartCraftProcessRequest", 6},
    {"SwapItemsOperation", 5},
    {"UnloadCartridgesContinuousOperation", 5},
    {"UnloadCartridgesRequest", 3},
    {"UpdateConfigVarsMessage", 1},
    {"UseLockItemOperation", 5},
};

// A confirmation nested in an operation has an id and a length of its own:
// DissectItemContinuousOperation has 4 elements above, its FinishConfirmation has 5 here.
const Lengths kFromServers = {
    {"BattleFinishedMessage", 6},
    {"BuyItemInSessionOperationResponse", 10},
    {"DecreaseConditionItemOperation", 4},
    {"DecreaseDurabilityItemOperation", 4},
    {"DissectItemContinuousOperation.FinishConfirmation", 5},
    {"EquipmentUpdatedMessage", 4},
    {"ExchangeItemOperation", 5},
    {"FailedItemOperationResponse", 2},
    {"FinishConfirmation", 4},
    {"GoInBattleResponse", 10},
    {"InspectItemsContainerContinuousOperation.FinishConfirmation", 3},
    {"InspectItemsContainerResponse", 3},
    {"ItemTakenOperation", 4},
    {"ItemUpdatedMessage", 2},
    {"ItemUpdatedOperation", 5},
    {"ItemUsedOperation", 3},
    {"LoadCartridgesContinuousOperation.FinishConfirmation", 5},
    {"LoadCartridgesToWeaponOperation", 6},
    {"NewNotificationsMessage", 1},
    {"OpenShopContinuousOperation.FinishConfirmation", 4},
    {"PickUpItemOperation", 8},
    {"PlaceItemOperation", 5},
    {"PlaceItemResponse", 1},
    {"PutCraftResultToContainerOperation", 5},
    {"QuestProgressUpdatedMessage", 1},
    {"RefreshItemsContainerResponse", 2},
    {"RepairBodyPartItemOperationResponse", 4},
    {"RepairFullBodyContinuousOperation.FinishConfirmation", 4},
    {"RequestSpawnItemMessage", 7},
    {"SetRaidTimerMessage", 2},
    {"ShootOffItemOperation", 3},
    {"SplitItemOperationResponse", 5},
    {"StartCraftProcessResponse", 3},
    {"SuccessItemOperationResponse", 2},
    {"SuccessfullyStartedContinuousItemOperationResponse", 2},
    {"UnloadCartridgesContinuousOperation.FinishConfirmation", 5},
    {"UnloadCartridgesResponse", 5},
};

// Ends the recursion for types that can contain themselves. Fill takes one off before it looks, so
// 12 lets eleven nested calls of Fill do their work, and the twelfth returns at once.
constexpr int kMaxDepth = 12;

// Puts a single element into each list, map, pointer and optional value that is sent, at all levels.
void Fill(const engine::ValueKind& kind, void* value, int depth = kMaxDepth);

void FillFields(const engine::TypeInfo& type, void* object, int depth) {
  // Fields with a negative key keep the values they were created with. The depth goes on
  // unchanged, since only Fill counts levels.
  for (const engine::FieldInfo& field : type.Fields())
    if (field.key >= 0) Fill(*field.kind, field.In(object), depth);
}

// A declared type that can't be created, such as an abstract base, is replaced by the first
// derived type that can be created and has a length. If there is none, the pointer stays as it
// was.
void FillPointer(const engine::ValueKind& kind, void* pointer, int depth) {
  const engine::TypeInfo* type = &kind.type();
  if (!type->CanCreate()) {
    const auto derived = engine::TypeRegistry::Shared().DerivedFrom(*type);
    const auto fits = [](const engine::TypeInfo* one) { return one->CanCreate() && one->MsgPackCount() >= 0; };
    const auto found = std::ranges::find_if(derived, fits);
    if (found == derived.end()) return;
    type = *found;
  }
  void* object = type->New();
  FillFields(*type, object, depth);
  kind.pointer->set(pointer, object, type);
}

// A value of a form other than the five below is left as it is, so the test shows that elements
// arrive, not that particular numbers do.
void Fill(const engine::ValueKind& kind, void* value, int depth) {
  using Form = engine::ValueKind::Form;
  if (--depth == 0) return;
  auto fillElement = [&](void* element) {
    Fill(*kind.element, element, depth);
    return true;
  };
  // The key stays as the map made it, which is enough for the one entry that is added.
  auto takeKey = [](void*) { return true; };
  bool isNew = false;
  if (kind.form == Form::Record) FillFields(kind.type(), value, depth);
  if (kind.form == Form::Pointer) FillPointer(kind, value, depth);
  if (kind.form == Form::Optional) fillElement(kind.optional->emplace(value));
  if (kind.form == Form::List) kind.list->add(value, engine::ValueReader(fillElement));
  if (kind.form == Form::Map) fillElement(kind.map->add(value, engine::ValueReader(takeKey), isNew));
}

}  // namespace

TEST(Operations, KeepTheirFormAndTheirSender) {
  engine::TypeRegistry& types = engine::TypeRegistry::Shared();
  RegisterTypes(types);
  const core::MessagePackSerializer serializer;

  for (const engine::TypeInfo* type : types.DerivedFrom(core::AbstractOperation::StaticType())) {
    SCOPED_TRACE(type->TypeIdText());
    const auto operation = type->Create<core::AbstractOperation>();
    // This choice also checks the sender: if clients could no longer send DropItemOperation, it
    // would be looked up among the servers' operations, not be found there, and its 5 elements
    // would be compared with -1.
    const Lengths& lengths = core::CanBeSentByClients(*operation) ? kFromClients : kFromServers;
    const auto length = lengths.find(type->TypeIdText());
    EXPECT_EQ(type->MsgPackCount(), length == lengths.end() ? -1 : length->second);
    if (type->MsgPackCount() < 0) continue;

    // The cast gives the address of the whole object, from which the fields are reached. The
    // pointer to the base could point elsewhere within it.
    FillFields(*type, dynamic_cast<void*>(operation.get()), kMaxDepth);
    const std::vector<uint8_t> written = serializer.Serialize(*operation);
    std::unique_ptr<core::AbstractOperation> read;
    // Reading into a pointer to the base means that the message itself has to tell which class to
    // create. A failure ends the test here, because read is used below.
    ASSERT_TRUE(serializer.Deserialize(written, read));
    EXPECT_EQ(&read->GetType(), type);
    EXPECT_EQ(serializer.Serialize(*read), written) << "all elements have arrived";
  }
}

// Messages begin with the id of the operation's class, which is computed from its type id.
TEST(Operations, BeginWithTheirIds) {
  RegisterTypes(engine::TypeRegistry::Shared());
  const core::MessagePackSerializer serializer;
  const auto begin = [&](const core::AbstractOperation& operation, size_t count) {
    const std::vector<uint8_t> bytes = serializer.Serialize(operation);
    return std::vector<uint8_t>(bytes.begin(), bytes.begin() + static_cast<ptrdiff_t>(count));
  };
  using Bytes = std::vector<uint8_t>;
  EXPECT_EQ(begin(items::StackItemsOperation(), 6), (Bytes{0x3D, 0x95, 0xFF, 0x00, 0x91, 0xD9}));
  EXPECT_EQ(begin(items::RestoreConditionContinuousOperation::FinishConfirmation(), 4),
            (Bytes{0xCD, 0xFF, 0xCB, 0x94}));
  EXPECT_EQ(begin(items::RepairBodyContinuousOperation::FinishConfirmation(), 4), (Bytes{0xCD, 0xB7, 0x6F, 0x94}));
  // A request that is in neither table has to be refused with an error instead of being written in
  // some form.
  EXPECT_THROW(serializer.Serialize(meta::MoveItemsToInventoryOperationRequest()), engine::Error);
}

}  // namespace app
