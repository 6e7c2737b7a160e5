/*
 * Translates between the numbers and the texts of three families of interface types: geometry,
 * attributes and groups. Each family has a constant table, and the public functions search the one
 * for their family through two helpers, typeOf from text to number and textOf from number to text.
 * The spans let other files walk the same tables. Nothing here changes while the program runs, so
 * the order of calls does not matter.
 */
#include "zyncoreinterface/InterfaceTypes.h"

#include <algorithm>

#include "data/AttributeType.h"

namespace zyncoreinterface {
namespace {

// The numbers step from 39 to 41, so a type's number cannot serve as an index: "eda_board" has the
// number 41 but lies at index 39. Rows are found by searching, which leaves their order free, but
// numbers and texts have to stay unique, as a search stops at the first match.
constexpr InterfaceType geometry[] = {{1, "assembly"},
                                      {2, "monitor_point"},
                                      {3, "cuboid"},
                                      {4, "prism"},
                                      {5, "tetrahedron"},
                                      {6, "inverted_tetrahedron"},
                                      {7, "resistance"},
                                      {8, "source"},
                                      {9, "region"},
                                      {10, "cutout"},
                                      {11, "hole"},
                                      {12, "network_cuboid"},
                                      {13, "network_node"},
                                      {14, "network_assembly"},
                                      {15, "heat_pipe"},
                                      {16, "controller"},
                                      {17, "cylinder"},
                                      {18, "heat_sink"},
                                      {19, "pcb"},
                                      {20, "component"},
                                      {21, "sloping_block"},
                                      {22, "enclosure"},
                                      {23, "block_with_holes"},
                                      {24, "fan"},
                                      {25, "recirculation_device"},
                                      {26, "fixed_flow"},
                                      {27, "square_diffuser"},
                                      {28, "perforated_plate"},
                                      {29, "network"},
                                      {30, "supply"},
                                      {31, "extract"},
                                      {32, "monitor_array"},
                                      {33, "wire"},
                                      {34, "die"},
                                      {35, "thermoelectric_cooler"},
                                      {36, "cooling_unit"},
                                      {37, "rack"},
                                      {38, "holed_cuboid"},
                                      {39, "smart_assembly"},
                                      {41, "eda_board"},
                                      {42, "eda_layer_assembly"},
                                      {43, "eda_layer"},
                                      {44, "eda_electrical_vias"},
                                      {45, "eda_electrical_via"},
                                      {46, "eda_component"},
                                      {47, "eda_heat_sink"},
                                      {48, "eda_thermal_via"},
                                      {49, "eda_can"},
                                      {50, "eda_potting_compound"},
                                      {51, "eda_functional_group"},
                                      {52, "net"},
                                      {53, "net_layer"},
                                      {54, "net_vias"}};

// Takes its numbers from AttributeType instead of repeating them. "resistance" and "source" are
// also geometry types, with the numbers 7 and 8 there, so a text means nothing until its family is
// known.
constexpr InterfaceType attributes[] = {{AttributeType::fluid, "fluid"},
                                        {AttributeType::material, "material"},
                                        {AttributeType::surface, "surface"},
                                        {AttributeType::resistance, "resistance"},
                                        {AttributeType::thermal, "thermal"},
                                        {AttributeType::source, "source"},
                                        {AttributeType::transient, "transient"},
                                        {AttributeType::radiation, "radiation"},
                                        {AttributeType::ambient, "ambient"},
                                        {AttributeType::surfaceExchange, "surface_exchange"},
                                        {AttributeType::gridConstraint, "grid_constraint"},
                                        {AttributeType::occupancy, "occupancy"},
                                        {AttributeType::emOutput, "em_output"},
                                        {AttributeType::emSource, "em_source"},
                                        {AttributeType::circuit, "circuit"},
                                        {AttributeType::fieldComponent, "field_component"},
                                        {AttributeType::control, "control"}};

// Counts from 0, so 0 is a real type here, "hot_aisle", and cannot be used to mean that there is
// none.
constexpr InterfaceType groups[] = {
    {0, "hot_aisle"}, {1, "cold_aisle"}, {2, "hot_aisle_sub"}, {3, "cold_aisle_sub"}, {4, "cooler"}};

// Compares the whole text, with case: among the geometry, "rack" gives 37 and "Rack" gives
// noInterfaceType. An empty text gives noInterfaceType too, as no row has one.
unsigned typeOf(std::span<const InterfaceType> types, std::string_view text) {
  const auto found = std::ranges::find(types, text, &InterfaceType::text);
  return found == types.end() ? noInterfaceType : found->number;
}

// An unknown number, such as 40 in the geometry, gives an empty view. A found text is a literal,
// so its view stays valid for the whole run.
std::string_view textOf(std::span<const InterfaceType> types, unsigned number) {
  const auto found = std::ranges::find(types, number, &InterfaceType::number);
  return found == types.end() ? std::string_view() : found->text;
}

}  // namespace

// constinit makes the compiler fill the spans, so code that runs before main in another file can
// already use them. They only view the tables above, whose names stay private to this file.
constinit const std::span<const InterfaceType> geometryInterfaceTypes = geometry, attributeInterfaceTypes = attributes,
                                               groupInterfaceTypes = groups;

// Callers have to check for noInterfaceType, which marks a text outside this family.
GuiGeometryNodeInterfaceType getGuiGeometryNodeInterfaceType(std::string_view text) { return typeOf(geometry, text); }
std::string_view getGuiGeometryNodeInterfaceTypeName(GuiGeometryNodeInterfaceType type) {
  return textOf(geometry, type);
}
GuiAttributeInterfaceType getGuiAttributeInterfaceType(std::string_view text) { return typeOf(attributes, text); }
std::string_view getGuiAttributeInterfaceTypeName(GuiAttributeInterfaceType type) { return textOf(attributes, type); }
GuiGroupInterfaceType getGuiGroupInterfaceType(std::string_view text) { return typeOf(groups, text); }
// A number has to go back through the function of its own family: 1 is "cold_aisle" here but
// "assembly" in the geometry.
std::string_view getGuiGroupInterfaceTypeName(GuiGroupInterfaceType type) { return textOf(groups, type); }

}  // namespace zyncoreinterface
