// Composite-object files: a tree of COItem as text that people edit, or in a binary form (the product's settings).
//
//   Composite UserConfig
//   {
//     Attribute CoordType 1
//     Attribute Title "two words"
//   }
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "files/COItem.h"

enum class CompositeForm { text, binary };

struct CompositeFile {
  std::unique_ptr<COItem> root;  // null: no file, or no item in it
  bool ok = false;               // the file was read, and its bytes make words; grammar errors are only reported
  bool damaged = false;          // there is more in it than was understood: keep a copy before writing over it
};

// The first item of the file with everything in it; what follows it is not read.
CompositeFile readCompositeFile(const std::string& path, CompositeForm form);

// Replaces the file. A tree with a text that has no form in the file is refused. No root gives an empty file.
bool writeCompositeFile(const COItem* root, const std::string& path, CompositeForm form);

// The same over texts in memory. Nothing where the tree has no form.
CompositeFile readCompositeText(std::string_view text, CompositeForm form);
std::optional<std::string> makeCompositeText(const COItem* root, CompositeForm form);
