/*
 * Describes how the components of one template lie in a row of 32-bit words, and writes and reads
 * such rows as differences from a baseline. The fixed words of all parts come first, with one word
 * for the length of each list; the elements of the lists follow in the order of the parts. Write
 * and Read go through the parts in the same order and need the same baseline and kind, because the
 * stream holds no names or positions. A change to one side needs the same change to the other.
 */
#include "engine/replication/RowLayout.h"

#include <bit>

#include "engine/replication/BitStream.h"
#include "engine/replication/DeltaPredictor.h"

namespace engine {
namespace {

float AsFloat(uint32_t word) {
  return std::bit_cast<float>(word);
}

}  // namespace

void RowLayout::Add(const ComponentLayout& layout, int member) {
  Part part{.layout = &layout,
            .member = member,
            .firstWord = static_cast<uint32_t>(_foretold.size()),
            .firstField = static_cast<uint32_t>(_fields.size())};
  // Counts from the start of the component or element, not of the row, so the same fields serve
  // each element of a list.
  uint16_t word = 0;
  for (const FieldLayout& field : layout.Fields()) {
    const bool isFloat = field.form == FieldForm::Float;
    _fields.push_back({word, field.words, isFloat});
    part.hasFloats |= isFloat;
    // One flag for each word. The size of _foretold is also where the next part begins, so a list
    // adds just its length here.
    if (!layout.IsList()) _foretold.insert(_foretold.end(), field.words, field.IsForetold());
    word = static_cast<uint16_t>(word + field.words);
  }
  if (layout.IsList()) _foretold.push_back(false);  // the list's number of elements
  part.fields = static_cast<uint32_t>(_fields.size()) - part.firstField;
  _parts.push_back(part);
}

// The place depends on the lengths of the lists before it: with 10 fixed words and an earlier list
// of 3 elements with 2 words each, this list starts at 16. The list has to be an element of
// _parts, as it is found by its address.
size_t RowLayout::FirstElement(const Part& list, const RowWords& row) const {
  size_t at = Words();
  for (const Part& part : _parts) {
    if (&part == &list) break;
    if (part.layout->IsList()) at += row[part.firstWord] * part.layout->Words();
  }
  return at;
}

void RowLayout::Foretell(RowWords& baseline, const RowWords& second, const RowWords& third,
                         const DeltaPredictor& predictor) const {
  // A word that is the same in the two newer rows is expected to stay, so it is left alone. List
  // elements lie behind Words() and are never foretold.
  for (size_t i = 0; i < Words(); ++i)
    if (baseline[i] != second[i] && _foretold[i]) baseline[i] = predictor(baseline[i], second[i], third[i]);
}

std::string RowLayout::NameOf(size_t word) const {
  for (const Part& part : _parts) {
    size_t first = part.firstWord;
    if (part.layout->IsList()) {
      // For a list only the length has a name. A word among the elements gives an empty string.
      if (word == first) return part.layout->Name() + ".Count";
      continue;
    }
    for (const FieldLayout& field : part.layout->Fields()) {
      if (word >= first && word < first + field.words)
        return part.layout->Name() + "." + field.name +
               (field.words > 1 ? "[" + std::to_string(word - first) + "]" : "");
      first += field.words;
    }
  }
  return {};
}

// Both conditions have to hold. Writer and reader each ask this, so a kind that differs between
// them would shift all bits that follow.
bool RowLayout::Reaches(const Part& part, CopyKind kind) const {
  return Includes(part.layout->SentTo(), kind.predicted) && Includes(part.layout->SentToOwner(), kind.owned);
}

void RowLayout::Write(BitWriter& writer, const RowWords& row, const RowWords& baseline, CopyKind kind) const {
  for (const Part& part : _parts) {
    if (!Reaches(part, kind)) continue;
    if (part.layout->IsList())
      WriteList(writer, part, row, baseline);
    else
      WriteWords(writer, part, &row[part.firstWord], &baseline[part.firstWord]);
  }
}

void RowLayout::Read(BitReader& reader, RowWords& row, const RowWords& baseline, CopyKind kind) const {
  row.assign(baseline.begin(), baseline.begin() + static_cast<ptrdiff_t>(Words()));
  // Parts that aren't sent keep the baseline's values. A list is copied even then, since the
  // elements of later lists have to land behind it.
  for (const Part& part : _parts) {
    if (part.layout->IsList())
      Reaches(part, kind) ? ReadList(reader, part, row, baseline) : CopyList(part, row, baseline);
    else if (Reaches(part, kind))
      ReadWords(reader, part, &row[part.firstWord], &baseline[part.firstWord]);
  }
}

// Returns whether a field has changed. Floats are compared as numbers: zeros of either sign are equal, and NaN always
// counts as changed.
bool RowLayout::Differs(const Field& field, const uint32_t* words, const uint32_t* baseline) {
  for (uint32_t i = field.word; i < field.word + field.words; ++i)
    if (field.isFloat ? !(AsFloat(words[i]) == AsFloat(baseline[i])) : words[i] != baseline[i]) return true;
  return false;
}

void RowLayout::WriteField(BitWriter& writer, const Field& field, const uint32_t* words, const uint32_t* baseline) {
  for (uint32_t i = field.word; i < field.word + field.words; ++i) {
    if (field.isFloat)
      writer.PackedFloat(AsFloat(words[i]), AsFloat(baseline[i]));
    else
      writer.PackedUInt(words[i], baseline[i]);
  }
}

void RowLayout::ReadField(BitReader& reader, const Field& field, uint32_t* words, const uint32_t* baseline) {
  for (uint32_t i = field.word; i < field.word + field.words; ++i)
    words[i] = field.isFloat ? std::bit_cast<uint32_t>(reader.PackedFloat(AsFloat(baseline[i])))
                             : reader.PackedUInt(baseline[i]);
}

void RowLayout::WriteWords(BitWriter& writer, const Part& part, const uint32_t* words, const uint32_t* baseline) const {
  const std::span fields(&_fields[part.firstField], part.fields);
  // Equal bits settle the matter only without floats, because a NaN counts as changed even against
  // itself. Different bits aren't enough either, as zeros of different sign count as equal.
  const bool equalBits = std::equal(words, words + part.layout->Words(), baseline);
  const bool changed = (part.hasFloats || !equalBits) &&
                       std::ranges::any_of(fields, [&](const Field& field) { return Differs(field, words, baseline); });
  writer.Bool(changed);
  if (!changed) return;
  // The mask comes first as a whole, then the changed fields; ReadWords relies on this.
  for (const Field& field : fields) writer.Bool(Differs(field, words, baseline));
  for (const Field& field : fields)
    if (Differs(field, words, baseline)) WriteField(writer, field, words, baseline);
}

void RowLayout::ReadWords(BitReader& reader, const Part& part, uint32_t* words, const uint32_t* baseline) const {
  if (!reader.Bool()) return;
  // The copy stays at the mask while the reader itself skips to the values behind it. Then both
  // advance together, one bit of the mask for each field.
  BitReader mask = reader;
  for (uint32_t i = 0; i < part.fields; ++i) reader.Bool();
  for (const Field& field : std::span(&_fields[part.firstField], part.fields))
    if (mask.Bool()) ReadField(reader, field, words, baseline);
}

// Writes a list. When its length hasn't changed, each element is written like a component, against the same element of
// the baseline; else all elements are written whole.
void RowLayout::WriteList(BitWriter& writer, const Part& part, const RowWords& row, const RowWords& baseline) const {
  const uint32_t count = row[part.firstWord], oldCount = baseline[part.firstWord];
  const size_t size = part.layout->Words();
  const uint32_t* elements = row.data() + FirstElement(part, row);
  const uint32_t* old = baseline.data() + FirstElement(part, baseline);
  const bool resized = count != oldCount;
  // The lengths are compared first, so equal elements are only looked for when both lists have the
  // same number of them.
  const bool changed = resized || !std::equal(elements, elements + count * size, old);
  writer.Bool(changed);
  if (!changed) return;
  writer.Bool(resized);
  if (resized) writer.PackedUInt(count, oldCount);
  const std::vector<uint32_t> zeros(resized ? size : 0);
  for (uint32_t i = 0; i < count; ++i) {
    if (!resized) {
      WriteWords(writer, part, elements + i * size, old + i * size);
      continue;
    }
    for (const Field& field : std::span(&_fields[part.firstField], part.fields))
      WriteField(writer, field, elements + i * size, zeros.data());
  }
}

void RowLayout::ReadList(BitReader& reader, const Part& part, RowWords& row, const RowWords& baseline) const {
  if (!reader.Bool()) return CopyList(part, row, baseline);
  const size_t size = part.layout->Words();
  if (!reader.Bool()) {
    CopyList(part, row, baseline);
    // CopyList has just put the elements at the end of the row. The pointer is taken afterwards,
    // because growing the row can move its memory.
    uint32_t* elements = row.data() + row.size() - row[part.firstWord] * size;
    const uint32_t* old = baseline.data() + FirstElement(part, baseline);
    for (uint32_t i = 0; i < row[part.firstWord]; ++i) ReadWords(reader, part, elements + i * size, old + i * size);
    return;
  }
  const uint32_t count = reader.PackedUInt(baseline[part.firstWord]);
  // Stops a damaged length before memory is reserved for it: 1000 elements with 3 fields need at
  // least 3000 bits. The product has 64 bits so that it can't overflow.
  if (uint64_t{count} * part.fields > reader.BitsLeft()) return reader.Fail();  // a field costs a bit at least
  const std::vector<uint32_t> zeros(size);
  row[part.firstWord] = count;
  row.resize(row.size() + count * size);
  uint32_t* elements = row.data() + row.size() - count * size;
  for (uint32_t i = 0; i < count; ++i)
    for (const Field& field : std::span(&_fields[part.firstField], part.fields))
      ReadField(reader, field, elements + i * size, zeros.data());
}

// Appends to the row, so it has to be called once for a list and in the order of the parts;
// otherwise FirstElement would point to the wrong words.
void RowLayout::CopyList(const Part& part, RowWords& row, const RowWords& baseline) const {
  const auto first = baseline.begin() + static_cast<ptrdiff_t>(FirstElement(part, baseline));
  row[part.firstWord] = baseline[part.firstWord];
  row.insert(row.end(), first, first + static_cast<ptrdiff_t>(baseline[part.firstWord] * part.layout->Words()));
}

}  // namespace engine
