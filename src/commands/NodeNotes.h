// What is noted of several nodes that take one edit, each for itself. Whoever runs the script reads each text once,
// with the nodes that it is about; what all of them have in common needs no names.
#pragma once

#include <cstddef>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "zynscript/Command.h"

namespace zyncmd {

class NodeNotes {
 public:
  // What `edit` answers. What it notes is about the node of that name.
  template <class Edit>
  auto of(const std::string& name, Edit edit) {
    ++nodes_;
    zynscript::NotesApart apart;
    const auto answer = edit();
    for (std::string& text : apart.texts) add(name, std::move(text));
    return answer;
  }
  void passOn() const;

 private:
  struct Note {
    std::string text;
    std::vector<std::string> names;
    std::size_t last;  // of the nodes
  };
  void add(const std::string& name, std::string text);

  std::size_t nodes_ = 0;
  std::vector<Note> notes_;
  std::unordered_map<std::string, std::size_t> places_;  // of the texts among the notes
};

}  // namespace zyncmd
