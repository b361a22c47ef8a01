#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "core/values/LocalizedReference.h"
#include "items/model/AbstractItemComponent.h"
#include "items/model/ProcessData.h"

namespace items {

// A process that an item can run, such as turning scrap into parts.
class IProcessDescription {
 public:
  ENGINE_INTERFACE(IProcessDescription)
  virtual int32_t BaseDuration() const = 0;                                // seconds
  virtual const core::LocalizedReference& InProgressOverride() const = 0;  // empty for the usual text
};

struct ProcessOwnerComponentData {
  ENGINE_RECORD(ProcessOwnerComponentData)
  std::vector<std::shared_ptr<const IProcessDescription>> ProcessDescriptions;
};

// An item that runs processes, one at a time.
class ProcessOwnerComponent final : public DataComponent<ProcessOwnerComponent, ProcessOwnerComponentData> {
 public:
  ENGINE_TYPE(ProcessOwnerComponent)
  using DataComponent::DataComponent;

  struct CompressedProcess {
    ENGINE_RECORD(CompressedProcess)
    float Duration = 0;
    float DurationLeft = 0;
    uint16_t ProcessTypeIndex = 0;
  };

  // The running process.
  std::optional<ProcessData> Process;

  // False while another process is running.
  bool TryStartProcess(ProcessData process);
  void ResetProcess() { Process.reset(); }
  // Null for an index out of range, and for a description of another class than T.
  const IProcessDescription* GetProcessDescription(int32_t index) const;
  template <class T>
  const T* TryGetProcessDescription(int32_t index) const {
    return dynamic_cast<const T*>(GetProcessDescription(index));
  }

  std::unique_ptr<AbstractItemComponent> Clone() const override;
  // Stores the running process, but not its result.
  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;
};

}  // namespace items
