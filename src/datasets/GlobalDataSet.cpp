/*
 * Fills the page of the surroundings and shows the ambient share of one species at a time. The
 * constructor makes fifteen shares with the same name, told apart by key.qualifier, and
 * updateConcentrationVisibility() shows the one whose index equals the chosen code.
 */
#include "datasets/GlobalDataSet.h"

namespace zyndata {
namespace {

constexpr std::string_view speciesNumbers[] = {"1", "2",  "3",  "4",  "5",  "6",  "7", "8",
                                               "9", "10", "11", "12", "13", "14", "15"};
// The index of a share serves as a species code, so table and count have to agree.
static_assert(std::size(speciesNumbers) == ConcentrationProperty::count);

}  // namespace

GlobalDataSet::GlobalDataSet(const Host& host) : SettingsPage(host) {
  // Fifteen shares take 8968 to 8982, right up to the unit at 8983.
  unsigned id = 8968;
  for (const std::string_view number : speciesNumbers) {
    // Growth at the end of a deque does not move earlier elements, so pointers to the shares stay
    // valid.
    Number& share = ambientConcentrations.emplace_back(*this, id++, "ambientConcentration", concentrationUnit,
                                                       atLeast(0), atMost(1));
    share.key.qualifier = number;
  }
}
GlobalDataSet::~GlobalDataSet() = default;

void GlobalDataSet::fillPropertySheet(PropertySheet&) {
  layOutPage(pressure, defaultRadiantTemperature, radiantTransient, defaultAmbientTemperature, ambientTransient,
             concentrationName);
  for (Number& share : ambientConcentrations) layOutPage(share);
}

void GlobalDataSet::updateConcentrationVisibility() {
  const bool shown = productFacts(getAttributeResolver()).offersConcentrations && hasConcentrations();
  concentrationName.setVisible(shown);
  const unsigned chosen = concentrationName.getCurrentCode();
  for (unsigned species = 0; species < ambientConcentrations.size(); ++species) {
    ambientConcentrations[species].setVisible(shown && species == chosen);
  }
}

}  // namespace zyndata
