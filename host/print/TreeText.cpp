/*
 * Turns a project into plain text: a line for each object of its geometry tree, and a head with
 * the domain, gravity, sun and total power. The tree is gathered completely by a recursive walk
 * before a character is written, since the widths of the columns depend on the names and types of
 * all lines. The pieces of an object's line come from small functions that return either nothing
 * or a text with its own two leading spaces, so they can be joined in any number. Heat is worked
 * out once for the whole project and handed in by reference, so that tree and head can share it.
 */
#include "TreeText.h"

#include <algorithm>
#include <cmath>
#include <ostream>
#include <sstream>
#include <string_view>
#include <utility>

#include "OwnSettings.h"
#include "attributes/PRJAmbientP.h"
#include "attributes/PRJFluidP.h"
#include "attributes/PRJMaterialP.h"
#include "attributes/PRJResistanceP.h"
#include "attributes/PRJSourceP.h"
#include "attributes/PRJThermalP.h"
#include "board/PRJQXNetLayer.h"
#include "data/Lengths.h"
#include "data/Units.h"
#include "files/NumberText.h"
#include "files/ProductMode.h"
#include "files/Text.h"
#include "geometry/PRJOverAll.h"
#include "geometry/PRJSlopingPlate.h"
#include "host/HostResolver.h"
#include "host/findings/Heat.h"
#include "host/findings/PartProblems.h"
#include "host/findings/Printable.h"
#include "model/GeometrySearch.h"
#include "project/Project.h"
#include "project/operations/GeometryTypes.h"
#include "settings/SolarLoad.h"
#include "smartparts/GOBlockWithHoles.h"
#include "smartparts/GOFan.h"
#include "smartparts/GORecircDevBase.h"
#include "smartparts/GOSlopingPlate.h"
#include "zyncoreinterface/InterfaceTypes.h"

namespace {

// As the grid has it: of what is collapsed the plate, of a layer of a net its heated area.
ZYNDoubleBox boxOf(PRJTransfObj& object) {
  // The heated box is taken in the coordinates of the parent, so the parent transforms it and not
  // the layer. A layer without a parent is treated like any other object.
  const auto* const layer = dynamic_cast<const QXNetPart*>(&object);
  if (layer && layer->getParent()) return layer->getParent()->toGlobalBox(layer->getHeatedBox());
  return object.getCollapsedTo() != 0 ? object.computeGlobalBoundingBox() : object.computeGlobalExtentBox();
}

// Of a solid plate, for the solver alone; 0 of all else.
double thicknessOf(PRJTransfObj& object) {
  if (const auto* const plate = dynamic_cast<const PRJSlopingPlate*>(&object)) return plate->thickness;
  if (const auto* const part = dynamic_cast<const GOSlopingPlate*>(&object)) {
    // Where isThick() holds, the result is 0 and the line of the part shows no thickness.
    return part->isThick() ? 0 : part->getRecord().thickness;
  }
  const auto* const block = dynamic_cast<const GOBlockWithHoles*>(&object);
  const int i = axisToIndex(object.getCollapseDirection());
  // The index is checked before it is used on the vector below, as an axis that is none gives a
  // negative one. Apart from blocks, only objects that can carry a material go on.
  if (object.getCollapsedTo() == 0 || i < 0 || !(block || object.offersAttribute(AttributeType::material))) return 0;
  // A local vector along the collapsed axis, whose length after the transform is the thickness.
  // For a block it is as long as the block, for all else 1, so that the scale of the transform
  // alone counts: a scale of 0.002 on that axis gives 0.002.
  Vector3D through;
  through[i] = block ? block->getBlockSize()[i] : 1;
  const double thickness = object.getGlobalTransform().transformDirection(through).length();
  const Vector3D plate = object.getGlobalSize();
  // A plate of 0.1 by 0.05 with a transformed length of 1 gives 0, while one with 0.002 gives
  // 0.002.
  return thickness <= std::max({plate.x, plate.y, plate.z}) ? thickness : 0;  // else nobody has chosen it
}

// Expects a box in global coordinates; the position is that of its lower corner, not of its centre
// or of the object's origin.
std::string extentOf(const ZYNDoubleBox& box, const Project& project) {
  return shownSize(box.size(), project) + " at (" + shownLengths(box.lowerCorner(), ", ", project) + ')';
}

// Says as much as the formula uses: two coefficients and an index, one coefficient, or the span of
// a curve. The direction is 1, 2 or 3 and is passed on to the attribute as it is.
std::string lossAlong(const PRJResistanceP& resistance, uint32_t direction) {
  constexpr uint32_t advanced = 1, byCurve = 3;
  const uint32_t formula = resistance.getResistanceModelType();
  const std::string a = shownNumber(resistance.getCoeffA(direction));
  if (formula == advanced) {
    return "coefficients " + a + " and " + shownNumber(resistance.getCoeffB(direction)) + ", index " +
           shownNumber(resistance.getPowerIndex(direction));
  }
  // An empty curve is told by its coefficient, since the loop below would leave the least at
  // infinity and the most at 0.
  if (formula != byCurve || resistance.getCurvePointCount() == 0) return "loss coefficient " + a;
  // Only the span is told, not the points: losses of 4, 1.5 and 2 give "1.5 to 4".
  float least = INFINITY, most = 0;
  for (std::size_t i = 0; i < resistance.getCurvePointCount(); ++i) {
    const float loss = resistance.getCurvePoint(i).y;
    least = std::min(least, loss);
    most = std::max(most, loss);
  }
  return "loss coefficient " + shownNumber(least) + " to " + shownNumber(most) + " by the Reynolds number";
}

std::string resistanceAlong(const PRJResistanceP& resistance, uint32_t direction, const Project& project) {
  return "free area " + shownNumber(resistance.getFreeAreaRatio(direction)) + ", length scale " +
         shownLength(resistance.getLengthScale(direction), project) + ' ' + lengthUnitOf(project) + ", " +
         lossAlong(resistance, direction);
}

// Of a plate across it, of a volume along each axis where these differ.
std::string resistanceOf(const PRJTransfObj& object, const Project& project) {
  const auto* const resistance = object.getAttributeAs<PRJResistanceP>(AttributeType::resistance);
  if (!resistance) return "";
  constexpr uint32_t across = 3;
  // With model 0 the third direction alone holds the values across the plate, whatever axis the
  // plate faces.
  if (resistance->getResistanceModel() == 0) return "  " + resistanceAlong(*resistance, across, project);
  // The finished texts are compared, not the values. Axes that differ only in digits that are not
  // shown thus share one entry, where three equal ones would puzzle the reader.
  const std::string x = resistanceAlong(*resistance, 1, project), y = resistanceAlong(*resistance, 2, project),
                    z = resistanceAlong(*resistance, 3, project);
  return x == y && y == z ? "  " + x : "  x: " + x + "  y: " + y + "  z: " + z;
}

// "+x", or the components of a direction along no axis.
std::string directionText(const Vector3D& direction) {
  // The order has to fit the index 2 * i + (part < 0) below: for -y, i is 1 and the index 3.
  constexpr std::string_view names[] = {"+x", "-x", "+y", "-y", "+z", "-z"};
  constexpr double nearlyOne = 1 - 1e-6;
  // The direction may have any length but zero, since each component is divided by it.
  // printGravity tests for that before it calls.
  const double length = std::sqrt(direction.x * direction.x + direction.y * direction.y + direction.z * direction.z);
  std::string text;
  for (int i = 0; i < 3; ++i) {
    const double part = direction[i] / length;
    // Drops what the loop has gathered so far. For (0, 0, -5) the text already holds two
    // components when i is 2, and the result is just "-z".
    if (std::abs(part) > nearlyOne) return std::string(names[2 * i + (part < 0)]);
    // Tiny components become a plain 0, so that the rounding of a rotation does not show as a long
    // number. The vector (3, 4, 0) gives the components 0.6, 0.8 and 0.
    text.append(i == 0 ? "(" : ", ").append(toString(std::abs(part) < 1e-6 ? 0 : part));
  }
  return text + ')';
}

// In the unit that the project shows.
std::string quantityOf(double value, int category, const Project& project) {
  // The value has to come in unit 0 of its category, from which it is converted to the unit chosen
  // in the project. Source and target are the same variable, a copy, so the caller's value stays.
  // The category is an index here and has to be one listed in unitKinds.
  const std::uint32_t unit = project.getUnitSettings()[static_cast<std::size_t>(category)];
  zyndata::convertUnits(category, 0, static_cast<int>(unit), value, value);
  const auto* const kind = std::ranges::find(zyndata::unitKinds, category, &zyndata::UnitKind::category);
  return shownNumber(value) + ' ' + printable(kind->symbols[unit]);
}

// Of its unit; -1 without one.
int categoryOf(const zyndata::Property& setting) {
  const auto* const number = dynamic_cast<const zyndata::Number*>(&setting);
  return number && number->limits.unit ? number->limits.unit->getUnit().getUnitCategory() : -1;
}

// Whether it says how much air the object moves, and not how large it is.
bool isFlow(const zyndata::Property& setting) {
  // A setting of the whole with no unit, such as a choice, counts as flow too, because categoryOf
  // gives -1 for it and that is not the category of lengths. flowOf relies on this to show choices
  // as text.
  return setting.isOfWhole && categoryOf(setting) != zyndata::LengthUnit::category;
}

// Where the air of an object goes, and how much. Of the ways in which a flow is given, the sheet shows the one that
// counts.
std::string flowOf(PRJTransfObj& object, const zyndata::DataSet& sheet, const Project& project) {
  constexpr struct {
    uint32_t type;
    std::string_view direction;  // of its own z axis; empty: it has none
  } movers[] = {
      {TypeCode::fan, "blows "},           {TypeCode::supply, "blows "},         {TypeCode::extract, "faces "},
      {TypeCode::fixedFlow, "faces "},     {TypeCode::squareDiffuser, "faces "}, {TypeCode::rack, ""},
      {TypeCode::recirculationDevice, ""}, {TypeCode::coolingUnit, ""}};
  // Types that are not in the table have no flow to tell, and the sheet is not even read for them.
  const auto* const mover =
      std::ranges::find_if(movers, [&](const auto& row) { return row.type == object.getTypeCode(); });
  if (mover == std::end(movers)) return "";
  std::string text;
  const auto* const fan = dynamic_cast<const GOFan*>(&object);
  const PRJFanP* const air = fan ? fan->getFanAttribute() : nullptr;
  // Stands before the direction is added, so a failed fan shows neither direction nor flow.
  if (air && air->hasFailed()) return "  has failed";
  if (!mover->direction.empty()) {
    // A turned fan blows along its z axis after its own orientation. That turn comes first, within
    // the fan, and the transform to global directions follows.
    const Vector3D z{0, 0, 1}, normal = fan && fan->isTurned() ? fan->getOrientation().transformDirection(z) : z;
    text.append("  ").append(mover->direction).append(directionText(object.toEffectiveGlobalDirection(normal)));
  }
  constexpr int volumeRate = zyndata::VolRateUnit::category;
  // A fan with an attribute ends here; the settings of the sheet are read only for the other
  // movers. What the fan's sheet holds beyond this number is left to describeValues.
  if (air) return text + "  " + quantityOf(air->getDeratedFlowRate(), volumeRate, project);  // at its speed
  std::vector<zyndata::Property*> settings;
  sheet.getProperties(settings);
  for (const zyndata::Property* const setting : settings) {
    if (!isFlow(*setting) || !setting->valid || setting->visibility == zyndata::Visibility::hidden) continue;
    const auto* const number = dynamic_cast<const zyndata::Number*>(setting);
    // Numbers are shown in the project's unit, anything else by the text of its value.
    std::string choice;
    setting->getValueString(choice);
    text.append("  ").append(number ? quantityOf(number->value, categoryOf(*number), project) : choice);
  }
  if (const auto* const device = dynamic_cast<const GORecircDevBase*>(&object)) {
    const bool gives = device->countSupplyOpenings() > 0, takes = device->countExtractOpenings() > 0;
    // Silent when both kinds of openings are there. Two supplies and no extract give "without an
    // extract".
    text += gives && takes ? "" : gives ? "  without an extract" : takes ? "  without a supply" : "  without openings";
  }
  return text;
}

// Why its heat is another one than what hangs on it says.
std::string heatProblemOf(const PRJTransfObj& object) {
  const auto* const thermal = object.getAttributeAs<PRJThermalP>(AttributeType::thermal);
  // A power of 0 is no problem, as nothing gets lost by it.
  const bool isPerArea =
      thermal && thermal->getThermalModel() == ThermalModel::powerPerArea && thermal->getPower() != 0;
  if (object.getTypeCode() == TypeCode::enclosure && isPerArea) return "  takes no power per area";
  const auto* const source = object.getAttributeAs<PRJSourceP>(AttributeType::source);
  // What follows concerns only a source that is active for temperature; one for other quantities
  // does not change the heat.
  if (!source || !source->isSourceActive(PRJSourceP::temperature)) return "";
  const uint32_t type = source->getSourceType(PRJSourceP::temperature);
  const bool isFlat = object.getCollapsedTo() != 0;
  // Independent of the message about area and volume, so one object can get both: with people and
  // a source per area on an object that is not collapsed, the line says first that it counts by
  // its volume.
  const std::string people = object.getAttribute(AttributeType::occupancy)
                                 ? "  the people add no heat to that of " + printable(source->getName())
                                 : "";
  return (type == PRJSourceP::perArea && !isFlat    ? "  counts by its volume, since it is not collapsed"
          : type == PRJSourceP::perVolume && isFlat ? "  gives off no heat per volume, since it is collapsed"
                                                    : "") +
         people;
}

// The lines of the grid follow the outlines of the heated areas, however fine the map is.
std::string_view gridProblemOf(const PRJTransfObj& object) {
  // A constraint on a single axis is enough to silence the message. Constraints are looked up for
  // the analysis that the current product mode uses.
  const bool isCoarse =
      object.getTypeCode() == TypeCode::net && std::ranges::none_of(std::initializer_list{1, 2, 3}, [&](int axis) {
        return object.getGridConstraintAttribute(axis, currentProductMode().analysis);
      });
  return isCoarse ? "  grid lines at the outlines of its layers; finer ones need a grid constraint" : "";
}

// The type is a view that does not own its characters, so they have to outlive the line. Name and
// state own theirs.
struct Line {
  std::string name;
  std::string_view type;
  std::string state;
};

// Collects the lines depth first, each parent before its children, and leaves the layout to
// printTree. It holds references to the project and the heat, so both have to outlive it.
class Tree {
 public:
  Tree(Project& project, const Heat& heat) : project_(project), resolver_(project), heat_(heat) {}

  // Adds the object and all below it, indented by two spaces for each level. The root comes in at
  // depth 0 and gets its name alone, without type or description.
  void add(PRJTransfObj& object, int depth, bool isOwn = true) {
    const std::string name = std::string(2 * static_cast<std::size_t>(depth), ' ') + object.getName();
    const GeometryType* const type = depth > 0 ? geometryTypeOf(object.getTypeCode()) : nullptr;
    // The root must not reach describe, which asks the parent for its material without testing
    // whether there is one.
    lines.push_back({name, type ? zyncoreinterface::getGuiGeometryNodeInterfaceTypeName(type->interfaceType) : "",
                     depth > 0 ? describe(object, isOwn) : ""});
    for (PRJTransfObj* const child : allContentOf(object)) {
      const bool isMade = child->getSiblingPosition() == 0;  // by a part, for itself
      // Passed down as it is: once something is made by a part, all beneath it counts as made too,
      // even where it has a sibling position.
      add(*child, depth + 1, isOwn && !isMade);
    }
  }

  std::vector<Line> lines;

 private:
  // What a part has made for itself needs fewer words.
  std::string describe(PRJTransfObj& object, bool isOwn) {
    std::ostringstream line;
    const ZYNDoubleBox box = boxOf(object);
    const bool hasShape = geometryTypeOf(object.getTypeCode()) || box.size() != Vector3D();  // as points have
    // The condition covers both composites and net layers: for them a valid box decides. For the
    // others a known type is enough, or a box with some size.
    const bool hasExtent = object.asComposite() || dynamic_cast<const QXNetPart*>(&object) ? box.valid : hasShape;
    if (hasExtent) line << extentOf(box, project_);
    const auto* const material = object.getAttributeAs<PRJMaterialP>(AttributeType::material);
    if (const double thickness = thicknessOf(object); thickness > 0 && box.valid && (isOwn || material)) {
      line << "  " << shownLength(thickness, project_) << ' ' << lengthUnitOf(project_) << " thick";
    }
    if (const double watts = heat_.of(object); watts != 0) line << "  " << shownNumber(watts) << " W";
    if (const double watts = heat_.spreadOf(object); watts != 0) {
      line << "  " << shownNumber(watts) << " W spread over the board";
    }
    // Compares the attributes themselves, not their names. A material is named where it changes on
    // the way down the tree, and not again on each child that shares its parent's.
    const bool isOfParent = material == object.getParent()->getAttributeAs<PRJMaterialP>(AttributeType::material);
    const PRJMaterialP* const named = isOwn && !isOfParent ? material : nullptr;
    if (named) line << "  " << printable(named->getName());
    // Null for what a part has made for itself, which then gets no sheets, no flow and no list of
    // values.
    const GeometryType* const type = isOwn ? geometryTypeOf(object.getTypeCode()) : nullptr;
    const Sheets sheets = type ? sheetsOf(object, [&] { return type->makeDataSet(&resolver_); }) : Sheets();
    // The flow is read from the first sheet alone, while describeValues gets all of them.
    if (type) line << flowOf(object, *sheets.front(), project_);
    if (isOwn) line << placeOf(object, box);
    if (object.getTypeCode() != TypeCode::hole) line << resistanceOf(object, project_);  // which stands in its place
    if (type) describeValues(line, object, sheets, box, named);
    line << heatProblemOf(object) << gridProblemOf(object);
    if (object.state.hidden) line << "  hidden";
    if (object.state.deactivated == 1) line << "  deactivated";
    if (opensNothing(object))
      line << "  opens nothing, since it lies outside " << printable(object.getParent()->getName());
    const auto* const part = dynamic_cast<GOGenericObject*>(&object);
    if (part && !part->isValid()) line << (cannotBeBuilt(object) ? "  cannot be built: " : "  ") << problemsOf(*part);
    return line.str();
  }

  // The corner that its settings name, where that is not the lower one of its box.
  std::string placeOf(PRJTransfObj& object, const ZYNDoubleBox& box) const {
    constexpr std::string_view names[] = {"positionX", "positionY", "positionZ"};
    if (!box.valid || !object.getParent()) return "";
    // Both are in the coordinates of the parent and can be compared. With the origin at x = 0.3
    // and a box that begins at 0.1, the line gets positionX with 0.3 in the project's unit, since
    // the corner in the extent would mislead whoever sets the position.
    const Vector3D origin = object.getRelativeOrigin(), lower = object.getRelativeExtentBox().lowerCorner();
    std::string text;
    for (int i = 0; i < 3; ++i) {
      constexpr double rounding = 1e-9;
      if (std::abs(origin[i] - lower[i]) <= rounding) continue;
      text.append("  ").append(names[i]).append(" ");
      text += shownLength(origin[i], project_) + ' ' + lengthUnitOf(project_);
    }
    return text;
  }

  // Without the sizes, powers and flows that stand on the line already.
  void describeValues(std::ostream& line, const PRJTransfObj& object, const Sheets& sheets, const ZYNDoubleBox& box,
                      const PRJMaterialP* material) {
    const double watts = heat_.of(object);
    const Vector3D size = box.size();
    const auto isIn = [](double held, std::initializer_list<double> shown) {
      return std::ranges::any_of(shown, [held](double one) { return zyndata::equalNumbers(one, held); });
    };
    const auto* const fan = dynamic_cast<const GOFan*>(&object);
    const PRJFanP* const air = fan ? fan->getFanAttribute() : nullptr;  // whose line has the flow at its speed
    // True for a setting that the line shows already and that is to be left out of the list.
    const auto isTold = [&](const zyndata::Property& setting) {
      const auto* const attachment = dynamic_cast<const zyndata::AttachmentProperty*>(&setting);
      // Only the material that describe has named counts as told. Where it has named none, the
      // pointer is null and no attachment does.
      if (attachment) return material && attachment->getAttachment() == material;
      const auto* const number = dynamic_cast<const zyndata::Number*>(&setting);
      if (isFlow(setting)) {
        // Without a fan attribute, flows are left to flowOf. For a fan only the flow at its speed
        // stands on the line: with 0.02 set and 0.01 after derating, the 0.02 is still listed. A
        // failed fan has no flow on its line, so its settings stay in the list.
        return !air || (!air->hasFailed() && number && isIn(number->value, {air->getDeratedFlowRate()}));
      }
      // Compared with all three sizes, because the box lies along the global axes and a turned
      // object can have its length along another one.
      if (setting.isOfWhole) return number && isIn(number->value, {size.x, size.y, size.z});
      // Only a power equal to the object's whole heat is left out. Of a source of 5 W on an object
      // with 8 W, the 5 W are still listed.
      return categoryOf(setting) == zyndata::PowerUnit::category && watts != 0 && isIn(number->value, {watts});
    };
    for (const std::string& value : own_.of(object, sheets, project_, isTold)) line << "  " << printable(value);
  }

  Project& project_;
  HostResolver resolver_;
  OwnSettings own_;
  const Heat& heat_;
};

// What differs from an open face to the surroundings of the project.
std::string facesOf(const PRJOverAll& domain) {
  constexpr std::string_view names[] = {"+x", "-x", "+y", "-y", "+z", "-z"};
  // A vector rather than a map, to keep the order in which the kinds first appear on the faces.
  // Surroundings with the same shown name share an entry.
  std::vector<std::pair<std::string, std::string>> kinds;  // each with its faces
  for (int face = 1; face <= 6; ++face) {
    // The loop counts global faces. The surroundings are stored by local face and need the
    // conversion, while the type below is asked by the global one.
    const PRJAmbientP* const ambient = domain.getAmbient(domain.toLocalFace(face));
    // Symmetry goes before surroundings: a face with both is told as symmetry only.
    const bool isSymmetry = domain.getGlobalFaceType(face) == BoundaryType::symmetry;
    if (!isSymmetry && !ambient) continue;
    const std::string kind = isSymmetry ? "symmetry" : printable(ambient->getName());
    auto known = std::ranges::find(kinds, kind, &std::pair<std::string, std::string>::first);
    if (known == kinds.end()) known = kinds.insert(known, {kind, ""});
    known->second.append(" ").append(names[face - 1]);
  }
  std::string text;
  for (const auto& [kind, faces] : kinds) {
    // Each face adds three characters, so 18 mean all six. Symmetry on the first two faces gives
    // ", symmetry at +x -x".
    const bool isAll = faces.size() == 6 * std::string_view(" +x").size();
    text += ", " + kind + " at" + (isAll ? " all faces" : faces);
  }
  return text;
}

}  // namespace

void printTree(std::ostream& out, Project& project) {
  // The temporary lives until the call has returned, which is long enough for the tree that refers
  // to it.
  printTree(out, project, Heat(*project.geometricModel.getRootAssembly()));
}

void printTree(std::ostream& out, Project& project, const Heat& heat) {
  Tree tree(project, heat);
  // Has to be complete before the widths are taken, as any line can widen a column.
  tree.add(*project.geometricModel.getRootAssembly(), 0);
  constexpr std::size_t widestColumn = 44;  // a longer name moves its own line alone
  std::size_t nameWidth = 22, typeWidth = 10;
  for (const Line& line : tree.lines) {
    // With names of 30 and 50 characters the column becomes 30 wide; the longer one pushes only
    // its own type and state to the right.
    if (line.name.size() <= widestColumn) nameWidth = std::max(nameWidth, line.name.size());
    typeWidth = std::max(typeWidth, line.type.size());
  }
  // Bound by reference, so the names are padded within the tree, which is not used after this.
  for (auto& [name, type, state] : tree.lines) {
    if (name.size() < nameWidth) name.resize(nameWidth, ' ');
    const std::string text =
        printable(name) + ' ' + std::string(type) + std::string(typeWidth - type.size() + 1, ' ') + state;
    // Cuts the padding where type or state is empty, as for the root. If nothing but spaces is
    // left, npos + 1 wraps to 0 and the line is empty.
    out << text.substr(0, text.find_last_not_of(' ') + 1) << '\n';
  }
}

static void printGravity(std::ostream& out, const Project& project) {
  constexpr int atAngle = 2;
  GravityRecord gravity;
  // Gravity is told only when it is given by a direction of its own; with any other option nothing
  // is written.
  if (project.gravity.getRecord(gravity).gravityOption != atAngle) return;
  const Vector3D& direction = project.gravity.getDirection();
  out << "Gravity  pulls "
      << (direction == Vector3D() ? "nowhere: its direction has no length" : "towards " + directionText(direction))
      << '\n';
}

static void printSun(std::ostream& out, const Project& project) {
  ModelDataRecord model;
  GravityRecord gravity;
  if (project.modelData.getRecord(model).solarRadiation == 0) return;
  constexpr int powerPerArea = 6;
  Vector3D direction;
  // Fills the direction as well, which is read below only when the sun neither lies below the
  // horizon nor lacks an upward direction. The intensity too is computed in that case alone.
  const SunDirection sun = computeSunDirection(model, project.gravity.getRecord(gravity), direction);
  out << "Sun  "
      << (sun == SunDirection::belowHorizon ? "below the horizon at that day and time: it does not shine"
          : sun == SunDirection::upUnknown
              ? "shines from nowhere: up follows from gravity, which has to lie along an axis, and not that of north"
              : "shines towards " + directionText(direction) + " with " +
                    quantityOf(computeSolarIntensity(model), powerPerArea, project))
      << '\n';
}

void printDomain(std::ostream& out, Project& project) {
  printDomain(out, project, Heat(*project.geometricModel.getRootAssembly()));
}

void printDomain(std::ostream& out, Project& project, const Heat& heat) {
  PRJOverAll& domain = *project.getThermalDomain();
  const PRJFluidP* const fluid = project.getDomainFluid();
  PRJTransfObj& root = *project.geometricModel.getRootAssembly();
  // Measured against the box of the domain, and a part of the total below, not an addition to it:
  // of 12 W with 2 W outside, the line tells 12 W and then the 2 W.
  const double outside = heat.outside(root, domain.getGlobalBox());
  out << printable(domain.getName()) << "  " << extentOf(boxOf(domain), project) << ", "
      << (fluid ? "filled with " + printable(fluid->getName()) : "without a fluid") << facesOf(domain) << '\n';
  printGravity(out, project);
  printSun(out, project);
  out << "Total power  " << shownNumber(heat.of(root)) << " W"
      << (outside == 0 ? "" : ", " + shownNumber(outside) + " W of it outside the domain");
  // Adds to the line of the total power, and nothing when there are no names. The line therefore
  // ends only after both calls.
  const auto leaveOut = [&](std::string_view what, const Heat::Names& names) {
    if (!names.empty()) out << ", without the " << what << ' ' << printable(listNames({names.begin(), names.end()}));
  };
  // Changes over time matter only to a transient project, so a steady one does not mention them.
  if (project.modelData.isTransient()) leaveOut("changes over time by", heat.overTime());
  leaveOut("heat by temperature of", heat.byTemperature());
  out << '\n';
}
