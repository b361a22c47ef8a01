#pragma once

#include <cstdint>
#include <iosfwd>
#include <optional>
#include <string_view>
#include <vector>

#include "core/serial/JsonAbstractionSerializer.h"

namespace core {

// The design data of one file below "Repositories/", as the loader sees it.
class ILoadableRepository {
 public:
  using Hash = std::vector<uint8_t>;

  virtual ~ILoadableRepository() = default;

  // The file's name.
  virtual std::string_view FilePath() const = 0;
  // How texts are read and written from here on.
  virtual void InitializeFrom(const JsonAbstractionSerializer& jsonAbstractionSerializer) = 0;
  // Puts the content of the file in place of the data. What can't be read is logged: then the answer is false and the
  // data stays as it was. On any thread; others may read meanwhile, and see all of the old or all of the new.
  virtual bool Load(std::string_view text, std::optional<Hash> hash = {}) = 0;
  virtual bool Save(std::ostream& stream) const = 0;
  // Whether the file holds a list of rows, or one object.
  virtual bool IsMultiObject() const = 0;
  // False for files that nothing reads yet: their loading is only worth a line when it fails.
  virtual bool IsInUse() const { return true; }
  // What came with the data, if anything did.
  virtual std::optional<Hash> GetDataHash() const = 0;
};

}  // namespace core
