// import_content FROM TO: makes packed files of all pictures (.png), sounds (.wav, .ogg) and meshes (.mesh.json) below
// a folder, under the same names in another. Pictures below a folder "UI" don't repeat beyond their edges. Design data
// (Repositories/*.json) names types, "$type": "@ItemSlot"; the program's has their numbers.

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>

#include "Import.h"

namespace {

namespace fs = std::filesystem;

struct Import {
  std::string_view folder;  // empty for any
  std::string_view ending;
  std::string_view packed;
  importer::Bytes (*read)(const importer::Bytes& source, const fs::path& name);
};

constexpr Import kImports[] = {
    {"Repositories/", ".json", ".json",
     [](const importer::Bytes& source, const fs::path&) {
       return importer::ImportDesign({source.begin(), source.end()});
     }},
    {"", ".png", ".texture",
     [](const importer::Bytes& source, const fs::path& name) {
       return importer::ImportPicture(source, std::find(name.begin(), name.end(), "UI") == name.end());
     }},
    {"", ".wav", ".sound", [](const importer::Bytes& source, const fs::path&) { return importer::ImportWave(source); }},
    {"", ".ogg", ".sound",
     [](const importer::Bytes& source, const fs::path&) { return importer::ImportVorbis(source); }},
    {"", ".mesh.json", ".mesh",
     [](const importer::Bytes& source, const fs::path&) {
       return importer::ImportMesh({reinterpret_cast<const char*>(source.data()), source.size()});
     }},
};

importer::Bytes ReadFile(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>()};
}

bool WriteFile(const fs::path& path, const importer::Bytes& bytes) {
  fs::create_directories(path.parent_path());
  std::ofstream file(path, std::ios::binary);
  file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  return file.flush().good();
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 3 || !fs::is_directory(argv[1])) {
    std::fputs("import_content FROM TO\n", stderr);
    return 2;
  }
  int files = 0, errors = 0;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(argv[1])) {
    const fs::path name = fs::relative(entry.path(), argv[1]);
    for (const Import& kind : kImports) {
      std::string text = name.generic_string();
      if (!entry.is_regular_file() || !text.starts_with(kind.folder) || !text.ends_with(kind.ending)) continue;
      text.replace(text.size() - kind.ending.size(), kind.ending.size(), kind.packed);
      ++files;
      try {
        if (!WriteFile(fs::path(argv[2]) / text, kind.read(ReadFile(entry.path()), name)))
          throw std::runtime_error("can't write " + text);
      } catch (const std::exception& error) {
        ++errors;
        std::fprintf(stderr, "%s: %s\n", entry.path().c_str(), error.what());
      }
    }
  }
  std::printf("%d files, %d errors\n", files, errors);
  return errors ? 1 : 0;
}
