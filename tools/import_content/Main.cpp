// import_content FROM TO: makes packed files of all pictures (.png), sounds (.wav, .ogg) and meshes (.mesh.json) below
// a folder, under the same names in another. Pictures below a folder "UI" don't repeat beyond their edges. Design data
// (Repositories/*.json) names types ("@ItemSlot"), things and texts; the program's has their ids.

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>

#include "Import.h"
#include "core/data/DesignNames.h"

namespace {

namespace fs = std::filesystem;
using importer::Bytes;

// What a row of kImports gets for one file. It only refers to the names, which ImportAll keeps for
// the whole run.
struct Source {
  Bytes bytes;
  fs::path name;
  const core::DesignNames& names;
};

// One kind of file: where it lies, how its name ends, which ending replaces that, and the function
// that converts it.
struct Import {
  std::string_view folder;  // empty for any
  std::string_view ending;
  std::string_view packed;
  Bytes (*read)(const Source& source);
};

constexpr Import kImports[] = {
    {"Repositories/", ".json", ".json",
     [](const Source& source) {
       return importer::ImportDesign({source.bytes.begin(), source.bytes.end()}, source.names);
     }},
    {"", ".png", ".texture",
     [](const Source& source) {
       // Compares whole parts of the path: "Art/UI/Icon.png" doesn't repeat, but
       // "Art/UIParts/Icon.png" does.
       const bool isRepeated = std::find(source.name.begin(), source.name.end(), "UI") == source.name.end();
       return importer::ImportPicture(source.bytes, isRepeated);
     }},
    {"", ".wav", ".sound", [](const Source& source) { return importer::ImportWave(source.bytes); }},
    {"", ".ogg", ".sound", [](const Source& source) { return importer::ImportVorbis(source.bytes); }},
    {"", ".mesh.json", ".mesh",
     [](const Source& source) {
       return importer::ImportMesh({reinterpret_cast<const char*>(source.bytes.data()), source.bytes.size()});
     }},
};

// A file that can't be opened gives no bytes; there is no error here, so it is up to the importer
// to refuse them.
Bytes ReadFile(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>()};
}

bool WriteFile(const fs::path& path, const Bytes& bytes) {
  fs::create_directories(path.parent_path());
  std::ofstream file(path, std::ios::binary);
  file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  // Some errors only show when the buffer is written out, so the state is asked after the flush.
  return file.flush().good();
}

// Returns the number of errors.
int ImportAll(const std::string& from, const std::string& to) {
  const core::DesignNames names(from, to);
  int files = 0, errors = 0;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(from)) {
    const fs::path name = fs::relative(entry.path(), from);
    for (const Import& kind : kImports) {
      // A fresh copy for each kind, since a match changes it below.
      std::string text = name.generic_string();
      if (!entry.is_regular_file() || !text.starts_with(kind.folder) || !text.ends_with(kind.ending)) continue;
      // Takes off the whole ending, so "Props/Crate.mesh.json" becomes "Props/Crate.mesh".
      text.replace(text.size() - kind.ending.size(), kind.ending.size(), kind.packed);
      ++files;
      try {
        // The file is read and converted before WriteFile starts, so a source that fails to
        // convert leaves no half-written result.
        if (!WriteFile(fs::path(to) / text, kind.read({ReadFile(entry.path()), name, names})))
          throw std::runtime_error("can't write " + text);
      } catch (const std::exception& error) {
        // A bad file is counted and told, and the others are still imported.
        ++errors;
        std::fprintf(stderr, "%s: %s\n", entry.path().c_str(), error.what());
      }
    }
  }
  std::printf("%d files, %d errors\n", files, errors);
  return errors;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 3 || !fs::is_directory(argv[1])) {
    std::fputs("import_content FROM TO\n", stderr);
    // Wrong arguments end with 2, to tell them from a failed import, which ends with 1.
    return 2;
  }
  try {
    return ImportAll(argv[1], argv[2]) ? 1 : 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
