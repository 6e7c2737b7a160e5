#include "commands/NodeNotes.h"

#include "files/Text.h"

namespace zyncmd {

void NodeNotes::add(const std::string& name, std::string text) {
  const auto [place, isNew] = places_.try_emplace(text, notes_.size());
  if (isNew) notes_.push_back({std::move(text), {}, 0});
  Note& note = notes_[place->second];
  if (std::exchange(note.last, nodes_) != nodes_) note.names.push_back('"' + name + '"');
}

void NodeNotes::passOn() const {
  for (const Note& note : notes_) {
    const bool namesItsNode = note.names.size() == 1 && note.text.find(note.names.front()) != std::string::npos;
    const bool isOfAll = note.names.size() == nodes_;
    zynscript::note(namesItsNode || isOfAll ? note.text : listNames(note.names) + ": " + note.text);
  }
}

}  // namespace zyncmd
