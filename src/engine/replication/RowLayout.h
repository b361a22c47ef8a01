#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/replication/Layout.h"

namespace engine {

class BitReader;
class BitWriter;
class DeltaPredictor;

// The replicated state of one replica at one tick: the words of its components in the order of the layout, then the
// elements of its lists.
using RowWords = std::vector<uint32_t>;

// The kind of a client's copy, which decides which components it receives.
struct CopyKind {
  bool predicted = false;
  bool owned = false;
  friend bool operator==(const CopyKind&, const CopyKind&) = default;
};

// The positions of a template's components in its rows, and the format for sending rows: differences from a common
// baseline, as a bit for each component, a bit for each field of changed components, then the words.
class RowLayout {
 public:
  // A component of the template's root or of a linked entity.
  struct Part {
    const ComponentLayout* layout = nullptr;
    int member = 0;  // the index among the linked entities, 0 for the root
    uint32_t firstWord = 0;
    uint32_t firstField = 0;
    uint32_t fields = 0;
    bool hasFloats = false;
  };

  void Add(const ComponentLayout& layout, int member);

  const std::vector<Part>& Parts() const { return _parts; }
  size_t Words() const { return _foretold.size(); }  // without the elements of lists
  std::string NameOf(size_t word) const;             // "Position.value[1]"; elements of lists have no name
  // Whether copies of that kind receive the component.
  bool Reaches(const Part& part, CopyKind kind) const;
  // The index of a list's first element in the row. The number of elements is in the list's first word.
  size_t FirstElement(const Part& list, const RowWords& row) const;

  // Changes the newest baseline to the predicted row.
  void Foretell(RowWords& baseline, const RowWords& second, const RowWords& third,
                const DeltaPredictor& predictor) const;
  void Write(BitWriter& writer, const RowWords& row, const RowWords& baseline, CopyKind kind) const;
  // Parts that this kind of copy doesn't receive keep the baseline's words. Check the reader for errors afterwards.
  void Read(BitReader& reader, RowWords& row, const RowWords& baseline, CopyKind kind) const;

  // Makes the baseline for a first row: all words are 0, without elements.
  void MakeZero(RowWords& baseline) const { baseline.assign(Words(), 0); }

 private:
  struct Field {
    uint16_t word = 0;  // relative to the first word of its part or element
    uint8_t words = 1;
    bool isFloat = false;
  };

  static bool Differs(const Field& field, const uint32_t* words, const uint32_t* baseline);
  static void WriteField(BitWriter& writer, const Field& field, const uint32_t* words, const uint32_t* baseline);
  static void ReadField(BitReader& reader, const Field& field, uint32_t* words, const uint32_t* baseline);
  void WriteWords(BitWriter& writer, const Part& part, const uint32_t* words, const uint32_t* baseline) const;
  void ReadWords(BitReader& reader, const Part& part, uint32_t* words, const uint32_t* baseline) const;
  void WriteList(BitWriter& writer, const Part& part, const RowWords& row, const RowWords& baseline) const;
  void ReadList(BitReader& reader, const Part& part, RowWords& row, const RowWords& baseline) const;
  void CopyList(const Part& part, RowWords& row, const RowWords& baseline) const;

  std::vector<Part> _parts;
  std::vector<Field> _fields;
  std::vector<bool> _foretold;  // by word
};

}  // namespace engine
