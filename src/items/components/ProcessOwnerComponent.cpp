/*
 * Holds at most one running process for an item and gives access to the descriptions in its design
 * data. TryStartProcess fills the empty place, and Process stays set until it is reset. For
 * storage the process is reduced to its two durations and its type index, from which ApplyDto
 * builds it again.
 */
#include "items/components/ProcessOwnerComponent.h"

#include <utility>

#include "engine/types/TypeBuilder.h"
#include "items/model/ItemDtoAdditionalDataContainer.h"

namespace items {

static constexpr std::string_view kOwnerId = "Process";
static constexpr std::string_view kData = "d";

// On refusal the running process goes on unchanged and the new one is dropped.
bool ProcessOwnerComponent::TryStartProcess(ProcessData process) {
  if (Process) return false;
  Process = std::move(process);
  return true;
}

// The design data keeps ownership of the description. An index outside the list, such as -1, gives
// null.
const IProcessDescription* ProcessOwnerComponent::GetProcessDescription(int32_t index) const {
  const auto& descriptions = _data->ProcessDescriptions;
  return index >= 0 && index < static_cast<int32_t>(descriptions.size()) ? descriptions[index].get() : nullptr;
}

std::unique_ptr<AbstractItemComponent> ProcessOwnerComponent::Clone() const {
  return std::make_unique<ProcessOwnerComponent>(*this);
}

void ProcessOwnerComponent::CreateDto(ItemDtoAdditionalDataContainer& data) const {
  if (Process)
    data.TryAddRecord(kOwnerId, kData,
                      CompressedProcess{Process->Duration, Process->DurationLeft, Process->ProcessTypeIndex});
}

// The reset comes first so that data without a record ends a process that was there before. The
// last member isn't stored and is null after restoring. Note the different order: the index is
// first in ProcessData but last in the record.
void ProcessOwnerComponent::ApplyDto(const ItemDtoAdditionalDataContainer& data) {
  Process.reset();
  if (const auto* stored = data.TryGetRecord<CompressedProcess>(kOwnerId, kData))
    Process = ProcessData{stored->ProcessTypeIndex, stored->Duration, stored->DurationLeft, nullptr};
}

void ProcessOwnerComponentData::Describe(engine::TypeBuilder<ProcessOwnerComponentData>& t) {
  t.Field("ProcessDescriptions", &ProcessOwnerComponentData::ProcessDescriptions);
}

void ProcessOwnerComponent::CompressedProcess::Describe(engine::TypeBuilder<CompressedProcess>& t) {
  t.TypeId("CompressedProcess").Mark(ItemDtoAdditionalDataContainer::kRecordMark);
  t.Field("Duration", &CompressedProcess::Duration).Key(0);
  t.Field("DurationLeft", &CompressedProcess::DurationLeft).Key(1);
  t.Field("ProcessTypeIndex", &CompressedProcess::ProcessTypeIndex).Key(2);
}

void ProcessOwnerComponent::Describe(engine::TypeBuilder<ProcessOwnerComponent>& t) {
  t.TypeId("ProcessOwnerComponent").Base<AbstractItemComponent>();
  t.Field("_data", &ProcessOwnerComponent::_data);
}

}  // namespace items
