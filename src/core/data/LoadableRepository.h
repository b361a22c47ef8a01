#pragma once

#include <cstdint>
#include <iosfwd>
#include <optional>
#include <string_view>
#include <vector>

#include "core/serial/JsonAbstractionSerializer.h"

namespace core {

// The design data of one file in "Repositories/", as the loader uses it.
class ILoadableRepository {
 public:
  using Hash = std::vector<uint8_t>;

  virtual ~ILoadableRepository() = default;

  // The file's name.
  virtual std::string_view FilePath() const = 0;
  // Sets the serializer for reading and writing files.
  virtual void InitializeFrom(const JsonAbstractionSerializer& jsonAbstractionSerializer) = 0;
  // Replaces the data by the content of the file. Returns false, with a log entry and unchanged data, for an unreadable
  // file. Usable on any thread while others read: these see either the old or the new data.
  virtual bool Load(std::string_view text, std::optional<Hash> hash = {}) = 0;
  virtual bool Save(std::ostream& stream) const = 0;
  // Whether the file holds a list of rows, or one object.
  virtual bool IsMultiObject() const = 0;
  // The hash that was given with the data, if any.
  virtual std::optional<Hash> GetDataHash() const = 0;
};

}  // namespace core
