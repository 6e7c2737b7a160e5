// Commands that can be undone, but for the edits of objects and attributes, which `EveryEdit.h` makes. Undo is tried on
// all of them, and so are wrong words: `EveryCommand` tells what stands neither here nor there. In them @ stands for an
// object, $ for one as a source, ^ for one as a parent, and # for an attribute; ? stands before each word that is one
// of a list.
#pragma once

#include <string>

inline constexpr const char* plainCommands[] = {
    "<activate_geometry>@</activate_geometry>",
    "<align_geometry direction1='?x_axis' direction2='?x_axis' destination='?minimum'>$@</align_geometry>",
    "<copy_attribute>#</copy_attribute>",
    "<copy_geometry>@</copy_geometry>",
    "<create_attribute attribute_type='?thermal'/>",
    "<create_geometry geometry_type='?assembly'>$</create_geometry>",
    "<create_geometry geometry_type='?cuboid'>$</create_geometry>",
    "<create_geometry geometry_type='?hole'>$</create_geometry>",
    "<create_geometry geometry_type='?monitor_point'>$</create_geometry>",
    "<create_unique_names_geometry>@</create_unique_names_geometry>",
    "<cut_geometry>@</cut_geometry>",
    "<deactivate_geometry>@</deactivate_geometry>",
    "<decompose_geometry>@</decompose_geometry>",
    "<deflate_grid>@</deflate_grid>",
    "<delete_attribute>#</delete_attribute>",
    "<delete_geometry>@</delete_geometry>",
    "<demote_geometry>@</demote_geometry>",
    "<drag_create_geometry geometry_type='?cuboid' direction='?positive_x'>$<position x='0' y='0' z='0'/>"
    "<size x='1' y='1' z='1'/></drag_create_geometry>",
    "<flush_attribute/>",
    "<graphical_drag_copy_geometry>@<translation x='0.1' y='0' z='3'/></graphical_drag_copy_geometry>",
    "<graphical_modify_geometry>@<scale x='2' y='1' z='1.5'/><translation x='0' y='0.5' z='0'/>"
    "</graphical_modify_geometry>",
    "<hide_geometry>@</hide_geometry>",
    "<inflate_grid>@</inflate_grid>",
    "<localize_grid_geometry>@</localize_grid_geometry>",
    "<mirror_create_geometry plane='?y_axis' position='1'>@</mirror_create_geometry>",
    "<modify_bci_rom_preferences><new_value property_name='bciRomExportFormat' new_value='?fmu'/>"
    "</modify_bci_rom_preferences>",
    "<modify_concentration property_name='concentrationsTable' row='0' column='1' new_value='?Air'/>",
    "<modify_geometry_attachment>@#</modify_geometry_attachment>",
    "<modify_model_config property_name='gravityDirection' new_value='?negX'/>",
    "<modify_model_config property_name='gravityDirection' new_value='?negZ'/>",
    "<modify_model_config property_name='jouleHeating' new_value='?jouleHeatingOn'/>",
    "<modify_solar_configuration><new_value property_name='latitude' new_value='1' unit='?deg'/>"
    "</modify_solar_configuration>",
    "<modify_solver_control property_name='falseTimeStepType' group_name='temperature' new_value='?userSpecified'/>",
    "<modify_solver_control property_name='outerIteration' new_value='7'/>",
    "<modify_transient_solution><overall time_unit='?min' solution_enabled='?true' total_end_time='9'/>"
    "</modify_transient_solution>",
    "<modify_transient_solution><time_patch time_patch_name='A' time_patch_end_time='2'"
    " time_patch_steps_type='?minimumNumber' time_patch_step_dist_type='?uniform'/></modify_transient_solution>",
    "<modify_units><new_value property_name='temperatureUnit' new_value='?K'/></modify_units>",
    "<modify_units><new_value property_name='temperatureUnit' new_value='?R'/></modify_units>",
    "<modify_visibility_distance_parameters><new_value property_name='lengthUnit' new_value='?mm'/>"
    "</modify_visibility_distance_parameters>",
    "<move_geometry_node row='0'>@^</move_geometry_node>",
    "<paste_geometry/>",
    "<pattern_create_geometry>@<new_value property_name='pitch' group_name='first' new_value='1' unit='?mm'/>"
    "<new_value property_name='copies' group_name='first' new_value='2'/></pattern_create_geometry>",
    "<promote_geometry>@</promote_geometry>",
    "<rename_attribute new_name='Other'>#</rename_attribute>",
    "<rename_geometry new_name='Other'>@</rename_geometry>",
    "<resize_by_delta_geometry>@<size_delta x='0.5' y='0' z='0'/><translation x='0' y='0' z='1'/>"
    "</resize_by_delta_geometry>",
    "<reveal_geometry>@</reveal_geometry>",
    "<rotate_geometry axis='?z_axis' direction='?clockwise'>@</rotate_geometry>",
    "<table_create_row_solver_control property_name='monitorPointTable'/>",
    "<table_modify_row_solver_control property_name='monitorPointTable' row='0' column='0' new_value='Monitor "
    "Point'/>"};

// The element of a command. `nameOf` answers the name that a letter stands for.
template <class NameOf>
std::string fillIn(const std::string& command, NameOf nameOf, bool keepsMarks = false) {
  std::string element;
  for (const char letter : command) {
    const char* const name = letter == '@'   ? "geometry_name"
                             : letter == '$' ? "source_geometry"
                             : letter == '^' ? "new_parent"
                             : letter == '#' ? "attribute_name"
                                             : nullptr;
    if (name) {
      element.append("<").append(name).append(" name='").append(nameOf(letter)).append("'/>");
    } else if (letter != '?' || keepsMarks) {
      element += letter;
    }
  }
  return element;
}
