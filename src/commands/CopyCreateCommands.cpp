/*
 * Turns script elements or given values into commands that copy nodes. A static make builds the
 * arguments, initialize finds the nodes and reads or appends the values, and doAction calls the
 * node manager and keeps the new nodes in made_ for undo and redo. Drag and mirror share
 * TransformedCopyCommand and differ in their values and their transform, while the pattern command
 * passes a data set on. What goes wrong in initialize is remembered until doAction, which then
 * fails.
 */
#include "commands/CopyCreateCommands.h"

#include "commands/ArgumentNames.h"
#include "data/AttributeResolver.h"
#include "data/ChosenUnits.h"
#include "model/PRJTransfObj.h"

// Explicit instantiation puts the makers into this translation unit without a use in the code. The
// abstract TransformedCopyCommand has none.
template class zynscript::MakerOf<zyncmd::GraphicalDragCopyGeometryCommand>;
template class zynscript::MakerOf<zyncmd::MirrorCreateGeometryCommand>;
template class zynscript::MakerOf<zyncmd::PatternCreateGeometryCommand>;

namespace zyncmd {
namespace {

using zynscript::append;
using zynscript::NodeNameCommandArgument;
using zynscript::SimpleCommandArgument;

constexpr std::string_view planeName = "plane";

bool canCopy(zyninterface::GuiGeometryNodeInterface& node) {
  if (!node.canPattern()) zynscript::note('"' + node.getNodeName() + "\" cannot be copied");
  return node.canPattern();
}

}  // namespace

void TransformedCopyCommand::initialize() {
  sources_ = findTopmostNodes(arguments, *modelAccess(*this), canCopy);
  isComplete_ = exchangeValues();
}

CommandDoResult TransformedCopyCommand::doAction() {
  // The member is emptied first, so no node pointers stay behind, whether the copy succeeds or
  // not.
  const Nodes sources = std::exchange(sources_, {});
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  // The manager is reached only with complete values and at least one node. It gets the command
  // itself as the item that transforms a copy.
  const bool done = isComplete_ && !sources.empty() && manager.transformCreateNodes(sources, *this, made_.nodes);
  return done ? CommandDoResult::done : CommandDoResult::failed;
}

void TransformedCopyCommand::applyTransformation(zyninterface::GuiGeometryNodeInterface& copy) {
  copy.getPrjTransfObj()->applyGlobalTransform(getTransform());
}

std::unique_ptr<zynscript::Command> GraphicalDragCopyGeometryCommand::make(const zynscript::XMLNode& element) {
  return makeWithVectors<GraphicalDragCopyGeometryCommand>(element, {translationAttDescription_});
}

bool GraphicalDragCopyGeometryCommand::exchangeValues() {
  return exchangeVector(madeFromArguments, arguments, translationAttDescription_, translation_);
}

std::unique_ptr<zynscript::Command> MirrorCreateGeometryCommand::make(const zynscript::XMLNode& element) {
  zynscript::CommandArguments arguments;
  appendChoice(arguments, planeName, element, axes);
  noteMissing({&element}, {{planeName}}, axisToString(DirectionType::z));
  append<SimpleCommandArgument>(arguments, argumentNames::position, element);
  // Null comes only from here; a missing position is found later, in exchangeValues.
  if (!geometryXMLToCommandArguments(element, arguments)) return nullptr;
  return std::make_unique<MirrorCreateGeometryCommand>(std::move(arguments));
}

bool MirrorCreateGeometryCommand::exchangeValues() {
  if (madeFromArguments) {
    std::string plane;
    readArgument(arguments, planeName, plane);
    plane_ = axisFromString(plane);
    const bool hasPosition = readArgument(arguments, argumentNames::position, position_);
    if (!hasPosition) zynscript::note("the plane needs a position");
    return hasPosition;
  }
  append<SimpleCommandArgument>(arguments, planeName, axisToString(plane_));
  append<SimpleCommandArgument>(arguments, argumentNames::position, position_);
  // False makes doAction fail before getTransform can use the plane as an index.
  return plane_ >= DirectionType::x && plane_ <= DirectionType::z;
}

// For a plane normal to y at 2 metres, the normal is (0, 1, 0) and the point in the plane is (0,
// 2, 0).
Transform3D MirrorCreateGeometryCommand::getTransform() const {
  Vector3D normal;
  normal[static_cast<int>(indexInArray(plane_))] = 1;
  return Transform3D::makeMirror(normal, normal * position_);
}

PatternCreateGeometryCommand::PatternCreateGeometryCommand(const zyndata::PatternDataSet& pattern)
    : Command(description_) {
  pattern_ = pattern;
}

PatternCreateGeometryCommand::PatternCreateGeometryCommand(zynscript::CommandArguments arguments)
    : Command(description_, std::move(arguments)) {}

std::unique_ptr<zynscript::Command> PatternCreateGeometryCommand::make(const zynscript::XMLNode& element) {
  zynscript::CommandArguments arguments;
  xmlToArguments(arguments, element);
  const auto names = element.getChildren({argumentNames::geometryName});
  // Counted before the name is appended, so the two arguments are values of the pattern alone.
  const bool isComplete = names.size() == 1 && arguments.size() >= 2;
  if (names.size() != 1) zynscript::note("a pattern repeats one node");
  if (arguments.size() < 2) zynscript::note("a pattern needs a pitch and a number of copies");
  // The name goes last, because initialize looks for it at the back of the arguments.
  for (const zynscript::XMLNode* const name : names) append<NodeNameCommandArgument>(arguments, *name);
  if (!isComplete) return nullptr;
  return std::make_unique<PatternCreateGeometryCommand>(std::move(arguments));
}

void PatternCreateGeometryCommand::initialize() {
  const ZynCmdModelAccess& access = *modelAccess(*this);
  if (madeFromArguments) {
    source_ = zynscriptmodel::getGuiInterface(*arguments.back(), &access);
    zyndata::chooseUnits(pattern_, access.getUnitSettings());
    isTaken_ = argumentsTodataSet(arguments, pattern_);
    return;
  }
  // With none or several selected the source stays null, nothing is appended, and doAction fails.
  if (access.countSelectedGeometryNodes() == 1) source_ = access.getFirstSelectedGeometryNode();
  if (!source_) return;
  std::vector<zyndata::Property*> used;
  pattern_.getUsedProperties(used);
  propertiesToArguments(arguments, used);
  append<NodeNameCommandArgument>(arguments, argumentNames::geometryName, source_);
}

CommandDoResult PatternCreateGeometryCommand::doAction() {
  auto* const source = std::exchange(source_, nullptr);
  auto& manager = modelAccess(*this)->getGuiGeometryNodeInterfaceManager();
  const bool done = source && isTaken_ && manager.patternNode(*source, pattern_, made_.nodes);
  return done ? CommandDoResult::done : CommandDoResult::failed;
}

}  // namespace zyncmd
