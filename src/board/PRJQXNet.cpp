/*
 * Makes a part of a project out of a power map. The map is loaded into net_, from which the name,
 * box and total power are taken, and its file is kept in one of two folders of the project under
 * the plain name in fileName_. Later copies and moves go through takeCopy, which picks a new free
 * name and changes the part only after the copy has succeeded. A part may have no net, so box,
 * power and representative block allow for that; takeNameOfMap needs one.
 */
#include "board/PRJQXNet.h"

#include <cctype>
#include <ostream>
#include <random>
#include <utility>

#include "attributes/PRJThermalP.h"
#include "board/PRJQXNetLayer.h"
#include "board/powermap/power_map_reader.h"
#include "data/Exchange.h"
#include "files/OSFile.h"
#include "files/Paths.h"
#include "geometry/PRJSolidCuboid.h"
#include "hostdata/PowerMapDataSet.h"
#include "records/RecordExchange.h"
#include "records/RecordText.h"

namespace {

constexpr std::string_view projectFolder = "PDProject", temporaryFolder = "PDTemp";
// Leaves room for the closing zero in the record.
constexpr std::size_t longestName = sizeof(QXNetRecord::fileName) - 1;

constexpr AttachRule attachRules[] = {{AttributeType::radiation, "radiation", Scope::face, notOn(7)},
                                      {AttributeType::surface, "surfacefinish", Scope::finish, notOn(7)}};

// Names come from records, and must not lead out of the project.
bool isPlainName(std::string_view name) {
  // The length is given because a view made from the bare literal would end at the zero, which
  // must be refused too.
  return !name.empty() && name != "." && name != ".." && name.find_first_of(std::string_view("/\\:\0", 4)) == name.npos;
}

std::string pathIn(const std::string& projectDirectory, std::string_view folder, std::string_view name) {
  return joinPath(joinDirectoryPath(projectDirectory, folder), name);
}

// findFile looks in the project folder first, so a name used in both could yield the file of
// another part.
bool isTaken(const std::string& projectDirectory, const std::string& name) {
  return OSFile(pathIn(projectDirectory, projectFolder, name)).exists() ||
         OSFile(pathIn(projectDirectory, temporaryFolder, name)).exists();
}

}  // namespace

PRJQXNet::PRJQXNet(const ObjectRecord& object, const QXNetRecord& record, std::string projectDirectory)
    : PRJAssembly(object), projectDirectory_(std::move(projectDirectory)) {
  for (const AttachRule& rule : attachRules) attachments().addKey(rule.kind);
  setFromRecord(record);
  if (projectDirectory_.empty() || fileName_ == QXNetRecord::withoutFile) return;
  const std::string path = getFilePath();
  if (path.empty()) throw qx::QXPMReadException("Cannot open file: " + fileName_);
  net_ = qx::loadNet(path);
  // A record whose serial starts with 0 gets the name of the map; otherwise the name from the
  // record stays.
  if (record.identity.serial.words[0] == 0) takeNameOfMap();
}

std::unique_ptr<PRJQXNet> PRJQXNet::import(const ObjectRecord& object, const std::string& file,
                                           const std::string& projectDirectory) {
  auto made = std::make_unique<PRJQXNet>(object, QXNetRecord());
  // Loaded before anything is written, so that an exception here leaves no file in the project.
  made->reloadNet(file);
  made->projectDirectory_ = projectDirectory;
  made->fileName_ = makeFreeFileName(projectDirectory, OSFile(file).getName());
  // The name was free a moment ago; refusing an existing file keeps one that appeared since from
  // being overwritten.
  if (!OSFile(file).copyTo(made->getFilePath(), Existing::refuse)) {
    throw qx::QXPMReadException("Cannot copy file into the project: " + file);
  }
  const auto add = [&](auto part, const char* name) {
    part->setName(name);
    made->addChild(std::move(part));
  };
  for (std::size_t i = 0; const qx::layer* const layer = made->net_->getPowerLayer(i); ++i) {
    add(std::make_unique<PRJQXNetLayer>(), layer->getName().c_str());
  }
  if (!made->net_->getVias().empty()) add(std::make_unique<PRJQXNetVias>(), "Vias");
  return made;
}

PRJQXNet::PRJQXNet(const PRJQXNet& other)
    : PRJAssembly(other), fileName_(other.fileName_), projectDirectory_(other.projectDirectory_), net_(other.net_) {
  // Needs the name and directory taken over above. The file goes to the temporary folder under a
  // new name; if that fails, the part keeps the name it took over.
  copyFileFrom(other);
  if (net_) takeNameOfMap();
  makeNewSerial();
}

PRJQXNet::~PRJQXNet() = default;

void PRJQXNet::accept(ZYNVisitor& visitor) {
  if (isOpenTo(visitor)) visitor.visitPRJQXNet(*this);
}

std::ostream& PRJQXNet::print(std::ostream& stream) const { return PRJAssembly::print(stream << fileName_ << '\n'); }

void PRJQXNet::offerSettings(zyndata::LocationDataSet& set) const {
  PRJComposite::offerSettings(set);
  set.size.setValid(false);
  set.collapse.setValid(false);
}

void PRJQXNet::exchange(zyndata::Exchange& x, zyndata::DataSet& all) {
  if (auto* const set = dynamic_cast<zyndata::PowerMapDataSet*>(&all)) {
    // Without a setter, the name is shown but cannot be changed here.
    x(set->fileName, zyndata::Access{[this] { return fileName_; }});
  }
  PRJAssembly::exchange(x, all);
}

void PRJQXNet::reloadNet(const std::string& path) {
  net_ = qx::loadNet(path);
  takeNameOfMap();
}

// Without quotes, a name at the end of a line has the carriage return of that line, which nobody could type.
void PRJQXNet::takeNameOfMap() {
  const std::string& name = net_->getName();
  // Top with a carriage return becomes Top. A name of nothing else yields npos, which plus 1 is 0,
  // and so an empty name.
  setName(name.substr(0, name.find_last_not_of('\r') + 1).c_str());
}

bool PRJQXNet::getTotalPower(double& power, PowerMemo*) {
  // The caller's value stays untouched when there is no power to count.
  if (!net_ || isDeactivated()) return false;
  power = net_->getTotalPower();
  return true;
}

QXNetRecord PRJQXNet::getRecord() const {
  QXNetRecord record{getIdentity()};
  putText(record.fileName, fileName_);
  return record;
}

void PRJQXNet::setFromRecord(const QXNetRecord& record) {
  setName(std::string(record.identity.getName()).c_str());
  fileName_ = textIn(record.fileName);
}

// Its file

std::string PRJQXNet::findFile(const std::string& projectDirectory, const std::string& name) {
  if (projectDirectory.empty() || !isPlainName(name)) return {};
  const std::string saved = pathIn(projectDirectory, projectFolder, name);
  // The temporary path is returned untested; takeCopy checks that it is a regular file.
  return OSFile(saved).exists() ? saved : pathIn(projectDirectory, temporaryFolder, name);
}

// A name that is too long, stands for no file or is taken gets a number; one that is not plain is
// first replaced by net.
std::string PRJQXNet::makeFreeFileName(const std::string& projectDirectory, std::string name) {
  if (!isPlainName(name)) name = "net";
  const bool isFree =
      name.size() <= longestName && name != QXNetRecord::withoutFile && !isTaken(projectDirectory, name);
  return isFree ? name : makeNewFileName(projectDirectory, name);
}

std::string PRJQXNet::makeNewFileName(const std::string& projectDirectory, std::string_view before) {
  thread_local std::minstd_rand random{std::random_device()()};
  // Trailing digits of an earlier name go, so that numbers do not pile up: net4711 and 20583 give
  // net20583. The cast is needed because isalpha is undefined for most negative values.
  const auto isLetter = [](char c) { return std::isalpha(static_cast<unsigned char>(c)) != 0; };
  while (!before.empty() && !isLetter(before.back())) before.remove_suffix(1);
  std::string name;
  do {
    const std::string number = std::to_string(random());
    // The number has at most ten digits, and the text before it is cut so that both fit the
    // record.
    name = std::string(before.substr(0, longestName - number.size())) + number;
  } while (isTaken(projectDirectory, name));
  return name;
}

bool PRJQXNet::takeCopy(const std::string& source, const std::string& projectDirectory, std::string_view folder) {
  const bool isFile = !source.empty() && !projectDirectory.empty() && isPlainName(fileName_) &&
                      fileName_ != QXNetRecord::withoutFile && OSFile(source).isRegularFile();
  const std::string name = isFile ? makeNewFileName(projectDirectory, fileName_) : "";
  if (!isFile || !OSFile(source).copyTo(pathIn(projectDirectory, folder, name), Existing::refuse)) return false;
  // Changed only now, so that after a failure the part still names its former file.
  fileName_ = name;
  projectDirectory_ = projectDirectory;
  return true;
}

bool PRJQXNet::moveFileToProject(const std::string& directory) {
  // Put together first, because takeCopy renames fileName_ and the old path is needed for the
  // removal.
  const std::string source = isPlainName(fileName_) ? pathIn(directory, temporaryFolder, fileName_) : "";
  if (!takeCopy(source, directory, projectFolder)) return false;
  OSFile(source).remove();
  return true;
}

bool PRJQXNet::copyFileToProject(const std::string& source, const std::string& directory) {
  if (source.empty() || !isPlainName(fileName_)) return false;
  // A failed first try leaves fileName_ as it was, so the second looks for the same name.
  return takeCopy(pathIn(source, temporaryFolder, fileName_), directory, projectFolder) ||
         takeCopy(pathIn(source, projectFolder, fileName_), directory, projectFolder);
}

bool PRJQXNet::copyFileFrom(const PRJQXNet& other) {
  return takeCopy(findFile(projectDirectory_, other.fileName_), projectDirectory_, temporaryFolder);
}

// Attributes

const AttachRule* PRJQXNet::findAttachRule(uint32_t type) const {
  const auto* const rule = std::ranges::find(attachRules, type, &AttachRule::type);
  return rule != std::end(attachRules) ? rule : PRJAssembly::findAttachRule(type);
}

AttachFace PRJQXNet::faceKey(int face) const {
  return face == 7 ? AttachFace("SlopeFace") : PRJAssembly::faceKey(face);
}

bool PRJQXNet::canAttachAttribute(uint32_t type, int face) const {
  return type == AttributeType::gridConstraint || PRJAssembly::canAttachAttribute(type, face);
}

bool PRJQXNet::attachAttribute(Interface::IProperty& attribute, int face) {
  constexpr int upperFace = 5;
  const bool isFinish = attribute.getTypeCode() == AttributeType::surface;
  if (isFinish && face != 0 && face != upperFace) return false;
  // A finish on face 5 is stored under 0; one on face 1 was refused above. Other types keep their
  // face.
  return PRJAssembly::attachAttribute(attribute, isFinish ? 0 : face);
}

bool PRJQXNet::offersAttribute(uint32_t type, int face) const {
  return face == 0 && PRJAssembly::offersAttribute(type, face);
}

void PRJQXNet::getFaceAttributes(uint32_t type, zyndata::AttachmentPropertyGroup& group) {
  fillAttachmentProperty(type, group);
  if (type == AttributeType::radiation) promoteFaceSevenAttachment(type, group);
}

bool PRJQXNet::applyFaceAttributes(uint32_t type, zyndata::AttachmentPropertyGroup& next,
                                   zyndata::AttachmentPropertyGroup& previous) {
  return applyAttachmentProperty(type, next, previous);
}

Interface::IProperty* PRJQXNet::getOwnerGridConstraint(int axis, uint32_t mode) const {
  return grid.localizedSpace ? grid.localizedSpace->getGridConstraintAttribute(axis, mode) : nullptr;
}

// The grid

ZYNDoubleBox PRJQXNet::getLocalBoundingBox() {
  if (!net_) return {0, 0, 0, 0, 0, 0, false, 3};
  const float x = net_->getXOffset(), y = net_->getYOffset();
  // The cells span the width: 40 of 0.5 from an offset of 10 reach to 30.
  const float width = net_->getDx() * static_cast<float>(net_->getNx()),
              depth = net_->getDy() * static_cast<float>(net_->getNy());
  const auto& layers = net_->getLayers();
  const float bottom = layers.empty() ? 0 : layers.front()->z();
  return {x, x + width, y, y + depth, bottom, net_->getTotalHeight(), false, 3};
}

PRJSolidCuboid& PRJQXNet::getRepresentativeCuboid() {
  // Made once and kept, so later calls refresh the same block; name, box and attributes are set
  // anew each time because the net may have changed.
  if (!representative_) {
    representative_ = std::make_unique<PRJSolidCuboid>(getIdentity());
    settle(*representative_, nullptr);
  }
  PRJSolidCuboid& block = *representative_;
  block.setName(getName());
  const ZYNDoubleBox box = getGlobalBoundingBox();
  block.setCumulativeTransform({});  // it lies along the global axes, however the net is turned
  // Scaled first and then moved, so that the corner is not scaled too: size 4 and corner 10 make a
  // unit block reach from 10 to 14.
  block.setRelativeTransform(Transform3D::makeScaling(box.size()) * Transform3D::makeTranslation(box.lowerCorner()));

  // As a part hands them to its primitives, so that they count no use.
  block.setInherited(AttributeType::material, getAttribute(AttributeType::material));
  for (int face = 0; face <= 6; ++face) {
    for (const uint32_t type : {AttributeType::radiation, AttributeType::surface}) {
      block.setInherited(type, getAttribute(type, face), face);
    }
  }
  ThermalAttributeRecord power;
  // The total power travels in the temperature field, as 0 without a net.
  power.temperature = net_ ? net_->getTotalPower() : 0;
  auto now = std::make_unique<PRJThermalP>(power);
  block.setInherited(AttributeType::thermal, now.get());
  // The old attribute is released only here, after the block has been given the new one; the other
  // way round the block would for a moment refer to a destroyed object.
  representativePower_ = std::move(now);
  return block;
}

void PRJQXNet::exchangeRecords(RecordExchange& x) {
  x("extraFlag", extraFlag);
  x("extraValueA", extraValueA);
  x("extraValueB", extraValueB);
  x("extraReal", extraReal);
}
