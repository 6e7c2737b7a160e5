// What is printed at the end tells every value that a script has set, and none that nobody chose.
#include <gmock/gmock.h>

#include "StoredProjects.h"

namespace {

using testing::HasSubstr;
using testing::Not;

TEST(PrintedValues, AreThoseThatAScriptHasSet) {
  constexpr struct {
    const char *elements, *printed;
  } cases[] = {
      {"<create_geometry geometry_type='pcb'/><modify_geometry property_name='modelingLevel' new_value='conducting'>"
       "<geometry_name name='PCB'/></modify_geometry><modify_geometry property_name='conductorByVolume' new_value='15'>"
       "<geometry_name name='PCB'/></modify_geometry>",
       "  modelingLevel conducting  conductorByVolume 15"},
      {"<create_geometry geometry_type='cuboid'/><create_attribute attribute_type='surface'/>"
       "<modify_geometry property_name='surfaceX0High' new_value='Surface'><geometry_name name='Block'/>"
       "</modify_geometry>",
       "  surfaceX0High Surface\n"},
      {"<create_attribute attribute_type='material'/><modify_attribute property_name='conductivity' new_value='0.2'>"
       "<attribute_name name='Material'/></modify_attribute>",
       "\n  material  Material  not used  conductivity 0.2 W/(mK)\n"},
      {"<modify_attribute property_name='density' new_value='1.5'><attribute_name name='Air'/></modify_attribute>",
       "\n  fluid  Air  used once  density 1.5 kg/m^3\n"},
      {"<modify_model_config property_name='solarRadiation' new_value='true'/>", "\nSun  below the horizon"},
      {"<modify_model_config property_name='solarRadiation' new_value='true'/>"
       "<modify_model_config property_name='gravityDirection' new_value='negZ'/>"
       "<modify_solar_configuration><new_value property_name='angleMeasuredFrom' new_value='yAxis'/>"
       "<new_value property_name='solarTime' new_value='43200'/></modify_solar_configuration>",
       "\nSun  shines towards "}};
  for (const auto& [elements, printed] : cases) {
    LoggedProgram program;
    ASSERT_EQ(program.run(elements), "") << elements;
    EXPECT_THAT(program.state(), HasSubstr(printed));
  }
}

TEST(PrintedValues, LeaveOutWhatNobodyChose) {
  LoggedProgram program;
  ASSERT_EQ(program.run(R"(<create_geometry geometry_type="heat_sink"/><create_geometry geometry_type="enclosure"/>
      <create_geometry geometry_type="assembly"/>
      <modify_model_config property_name="jouleHeating" new_value="jouleHeatingOn"/>
      <modify_solar_configuration><new_value property_name="latitude" new_value="0.5" unit="rad"/>
      </modify_solar_configuration>)"),
            "");
  const std::string state = program.state();
  EXPECT_THAT(state, HasSubstr("\nSettings\n  jouleHeating jouleHeatingOn\n"));
  EXPECT_TRUE(state.ends_with("jouleHeatingOn\n")) << state;
  for (const char* const ofNew : {"finCount", "wallThickness", "sideExists", "ignoreGeometry", "positionX"}) {
    EXPECT_THAT(state, Not(HasSubstr(ofNew)));
  }
}

}  // namespace
