/*
 * Tells the user which parts of the model lose something when geometry goes. For a deletion,
 * `tellLostTies` gathers the followers of monitor points by serial, then notes those whose point
 * lies in the object taken, and the resistances of a network node. For materials the work is
 * split: `materialFromAround` gives the name that an object has from its surroundings, and
 * `tellWithoutMaterial` notes the names that a caller has collected under it. Nothing here changes
 * the project.
 */
#include "LostTies.h"

#include <algorithm>

#include "HostNodes.h"
#include "attributes/PRJTransientP.h"
#include "files/Text.h"
#include "geometry/PRJController.h"
#include "geometry/PRJNetworkNode.h"
#include "model/GeometrySearch.h"
#include "project/Project.h"
#include "project/operations/TreeChanges.h"
#include "smartparts/electronics/SmartAssembly.h"
#include "zynscript/Command.h"

using zynscript::note;

namespace {

using Names = std::vector<std::string>;

// By the serial of the monitor point.
using Followers = std::map<ZYNSerial, Names>;

void addTransients(const auto& attributes, Followers& followers) {
  for (const PRJProperty* const attribute : attributes) {
    const auto* const transient = dynamic_cast<const PRJTransientP*>(attribute);
    if (transient) followers[transient->getMonitorPoint()].push_back('"' + std::string(transient->getName()) + '"');
  }
}

// `place` is where the object stood, and may be null: the loop and the cast below then find
// nothing. The result can also hold points that are still there; `tellFollowers` picks out those
// that have gone.
Followers findFollowers(Project& project, const TakenObject& taken, const PRJTransfObj* place) {
  Followers followers;
  addTransients(project.attributeLibrary.all(AttributeType::transient), followers);
  // A smart assembly keeps transients of its own, outside the project's library. Those of every
  // such assembly from the place upwards are added.
  for (const PRJTransfObj* around = place; around; around = around->getParent()) {
    if (const auto* const assembly = dynamic_cast<const SmartAssembly*>(around)) {
      addTransients(assembly->getAttributes(), followers);
    }
  }
  for (const auto& [variable, stop] : taken.stops) {
    const bool isOn = project.solver.getVarControl(variable).isTransientMonitoring() != 0;
    // A stop counts only while its monitoring is on and the project is transient; otherwise it has
    // no effect that could be lost.
    if (!isOn || !project.modelData.isTransient()) continue;
    followers[stop.stop.getMonitoredSerial()].emplace_back("a stop of the solution");
  }
  const auto* const controller = dynamic_cast<const PRJController*>(place);
  // The object is out of the controller by now. If no monitor point is left there, the controller
  // is listed under the serial of the object itself, since it names no point.
  if (controller && !controller->hasMonitorPoints())
    followers[(*taken.object).getSerial()].push_back(quoted(*controller));
  return followers;
}

void tellFollowers(Project& project, const TakenObject& taken) {
  // The object may be a whole assembly, so the points inside it count as well.
  std::vector<PRJTransfObj*> points = withContent(*taken.object);
  std::erase_if(points, [](const PRJTransfObj* one) { return one->getTypeCode() != TypeCode::monitorPoint; });
  if (points.empty()) return;
  const Followers followers =
      findFollowers(project, taken, project.objects.find(project.objects.serialOf(taken.parent)));
  for (const PRJTransfObj* const point : points) {
    const auto known = followers.find(point->getSerial());
    if (known == followers.end()) continue;
    note("without " + quoted(*point) + " there is no monitor point to follow for " + listNames(known->second));
  }
}

// A node takes its resistances along; those to a node that has gone as well concern nobody.
void tellResistances(const PRJNetworkNode& node, const Project& project) {
  Names others;
  for (const auto& [link, place] : node.savedLinks) {
    // A link has the node at either end, so the other end is the one without the node's serial.
    const EntityRecord& other = node.hasSerial(link.first.serial) ? link.second : link.first;
    if (const auto* const present = project.objects.find(ZYNSerial(other.serial))) others.push_back(quoted(*present));
  }
  if (!others.empty()) note("the resistances of " + quoted(node) + " have gone with it: to " + listNames(others));
}

}  // namespace

void tellLostTies(Project& project, const TakenObject& taken) {
  if (!taken.object) return;
  tellFollowers(project, taken);
  if (const auto* const node = dynamic_cast<const PRJNetworkNode*>(&*taken.object)) tellResistances(*node, project);
}

std::string materialFromAround(PRJTransfObj& object) {
  // Only a material that the object inherits can be lost by a change of place; one of its own goes
  // along with it, and the answer is "".
  const auto [material, isInherited] = object.getAttachmentFor(AttributeType::material);
  if (!isInherited) return "";
  const auto hasIt = [&](const PRJTransfObj* one) {
    const auto [shown, isFromAbove] = one->getAttachmentFor(AttributeType::material);
    // An assembly can offer a material merely to hand it down, so it does not count as a solid. An
    // assembly with nothing but parts that have their own materials thus gives "".
    const bool isSolid = one->offersAttribute(AttributeType::material) && !dynamic_cast<const PRJAssembly*>(one);
    return isSolid && isFromAbove && shown == material;
  };
  return std::ranges::any_of(withContent(object), hasIt) ? '"' + std::string(material->entity().getName()) + '"' : "";
}

void tellWithoutMaterial(const WithoutMaterial& names) {
  for (const auto& [material, objects] : names) {
    // One name takes "goes", several take "go": the list is the subject of the sentence.
    note(listNames(objects) + (objects.size() == 1 ? " goes" : " go") + " without " + material +
         ", the material of what was around");
  }
}
