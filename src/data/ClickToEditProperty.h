// A setting that the host edits in a window of its own, such as a chart or a table. The sheet shows an entry for it.
#pragma once

#include "data/Value.h"

namespace zyndata {

class ClickToEditProperty : public Switch {
 public:
  ClickToEditProperty(unsigned id, std::string_view name) : Switch(id, name, ValueType::clickToEdit) {}
  ClickToEditProperty(DataSet& owner, unsigned id, std::string_view name)
      : Switch(owner, id, name, ValueType::clickToEdit) {}

  // Whether the entry has a yes or no beside the way to its editor.
  bool getEditorOption() const { return editorOption_; }
  void setEditorOption(bool on) { editorOption_ = on; }

  std::unique_ptr<Property> clone() const override { return nullptr; }
  bool merge(const Property& other) override { return mergePresence(other); }  // the values are not compared

 private:
  bool editorOption_ = true;
};

}  // namespace zyndata
