#include "commands/ScriptIdManager.h"

#include "data/AttachmentProperty.h"

namespace zyncmd {

using zynscript::NewValueCommandArgument;
using zynscriptmodel::AttributeNameCommandArgument;

namespace {
thread_local ScriptIdManager* instance = nullptr;
}

ScriptIdManager::ScriptIdManager() { takeOver(); }

void ScriptIdManager::takeOver() {
  instance = this;
  NewValueCommandArgument::setPreProcessorInterface(this);
  AttributeNameCommandArgument::setAttributeNameFromIdInterface(this);
}

ScriptIdManager::~ScriptIdManager() {
  if (instance != this) return;  // another one has taken over
  instance = nullptr;
  NewValueCommandArgument::setPreProcessorInterface(nullptr);
  AttributeNameCommandArgument::setAttributeNameFromIdInterface(nullptr);
}

void ScriptIdManager::setId(const std::string& name, zynguinodes::GuiNodeId id) {
  if (instance) instance->ids_[name] = id;
}

const zynguinodes::GuiNodeId* ScriptIdManager::findId(const std::string& name) const {
  const auto found = ids_.find(name);
  return found == ids_.end() ? nullptr : &found->second;
}

bool ScriptIdManager::preProcessNewValue(const zyndata::Property& property, std::string& value, unsigned& index) {
  if (property.valueType != zyndata::ValueType::attachment || index != 0) return false;
  const auto* const attachment = dynamic_cast<const zyndata::AttachmentProperty*>(&property);
  const auto* const attribute = getAttributeFromId(value);
  // Attributes of another type may have the same name.
  if (attribute && attachment && attribute->getId().type == attachment->getAttachmentId().getTypeCode()) {
    zynscriptmodel::noteNamesakeOf(*attribute, value, access_->getGuiAttributeInterfaceManager());
    value = attribute->getNodeName();
    index = zynscriptmodel::countNamesakesBefore(*attribute, access_->getGuiAttributeInterfaceManager());
  }
  return true;
}

zyninterface::GuiAttributeInterface* ScriptIdManager::getAttributeFromId(const std::string& name) {
  const zynguinodes::GuiNodeId* id = findId(name);
  if (!id || !access_) return nullptr;
  return dynamic_cast<zyninterface::GuiAttributeInterface*>(
      access_->getGuiAttributeInterfaceManager().getGuiNodeInterface(*id));
}

}  // namespace zyncmd
