// A net of a board as a layout program knows it: a map of the power that each of its layers gives off, cell by cell,
// and the vias between them. The map is read from a file of the project, and copies of the net share it. In the tree, a
// layer object stands for each layer with power and a vias object for all vias (PRJQXNetLayer.h).
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "board/powermap/net.h"
#include "model/PRJAssembly.h"
#include "records/QXNetRecord.h"

class PRJSolidCuboid;
class PRJThermalP;

class PRJQXNet : public PRJAssembly {
 public:
  static constexpr uint32_t typeCode = TypeCode::net;

  // Reads the map that the record names, and takes over its name where the record has no serial. Throws
  // qx::QXPMReadException. Without a directory, or with a record that says so, the net has no map.
  PRJQXNet(const ObjectRecord& object, const QXNetRecord& record, std::string projectDirectory = {});
  // A net that is new to the project: its file is copied there, and its layers and vias stand in it. Throws as above.
  static std::unique_ptr<PRJQXNet> import(const ObjectRecord& object, const std::string& file,
                                          const std::string& projectDirectory);
  PRJQXNet(const PRJQXNet& other);  // with a serial, and a file, of its own
  PRJQXNet& operator=(const PRJQXNet&) = delete;
  ~PRJQXNet() override;

  std::unique_ptr<PRJTransfObj> clone() const override { return std::make_unique<PRJQXNet>(*this); }
  uint32_t getTypeCode() const override { return typeCode; }
  bool canContainType(uint32_t type) const override { return type == TypeCode::netLayer || type == TypeCode::netVias; }
  void accept(ZYNVisitor& visitor) override;  // the net alone; PRJAssembly::accept walks its content
  std::ostream& print(std::ostream& stream) const override;
  void offerSettings(zyndata::LocationDataSet& set) const override;
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override;

  std::shared_ptr<qx::net> getNet() const { return net_; }  // null without a map
  void reloadNet(const std::string& path);                  // throws as above, and changes nothing then
  bool getTotalPower(double& power, PowerMemo* memo = nullptr) override;

  QXNetRecord getRecord() const;
  void setFromRecord(const QXNetRecord& record);  // its name and that of its file, which is not read

  // For the host alone. Copies start with zeros.
  uint8_t extraFlag = 0;
  uint64_t extraValueA = 0, extraValueB = 0;
  double extraReal = 0;

  // --- Its file, which lies in the project's folder "PDProject" or, until the project is saved, in "PDTemp"

  // Where the file of a name lies or, if there is none, where a new one goes. Empty when there can be none.
  static std::string findFile(const std::string& projectDirectory, const std::string& name);
  // The name, or with another number at its end where either folder has such a file.
  static std::string makeFreeFileName(const std::string& projectDirectory, std::string name);
  const std::string& getFileName() const { return fileName_; }
  void setFileName(std::string_view name) { fileName_ = name; }
  std::string getFilePath() const { return findFile(projectDirectory_, fileName_); }

  // Each takes a copy under a new name, which is then that of the net. False: there is none, and nothing has changed.
  bool moveFileToProject(const std::string& directory);                             // and removes the one in "PDTemp"
  bool copyFileToProject(const std::string& source, const std::string& directory);  // from one project to another
  bool copyFileFrom(const PRJQXNet& other);

  // --- Attributes. A surface finish holds for the whole net, also when it is put on the upper face.

  bool canAttachAttribute(uint32_t type, int face = 0) const override;
  bool attachAttribute(Interface::IProperty& attribute, int face = 0) override;
  bool offersAttribute(uint32_t type, int face = 0) const override;
  void getFaceAttributes(uint32_t type, zyndata::AttachmentPropertyGroup& group) override;
  bool applyFaceAttributes(uint32_t type, zyndata::AttachmentPropertyGroup& next,
                           zyndata::AttachmentPropertyGroup& previous) override;
  Interface::IProperty* getOwnerGridConstraint(int axis, uint32_t mode) const override;

  // --- The grid

  ZYNDoubleBox getLocalBoundingBox() override;  // of the map; flat and empty without one
  ZYNDoubleBox getGlobalBoundingBox() { return getGlobalBox(); }
  ZYNDoubleBox computeGlobalBoundingBox() override { return getGlobalBox(); }
  ZYNDoubleBox getGlobalBounds() override { return getGlobalBox(); }
  ZYNDoubleBox getCachedGlobalBox(BoxCache& cache) override { return PRJTransfObj::getCachedGlobalBox(cache); }
  InflationBox getInflationBoxForDimension(int dimension) override { return getInflationBox(dimension); }
  bool isDecomposableForGrid() const override { return false; }
  // The solid that stands for the whole net. Each call brings it up to date; it is the same one as long as the net is.
  PRJSolidCuboid& getRepresentativeCuboid();

 protected:
  const AttachRule* findAttachRule(uint32_t type) const override;
  bool attachesByFace() const override { return true; }
  AttachFace faceKey(int face) const override;

 private:
  void takeNameOfMap();
  static std::string makeNewFileName(const std::string& projectDirectory, std::string_view before);
  bool takeCopy(const std::string& source, const std::string& projectDirectory, std::string_view folder);

  std::string fileName_, projectDirectory_;
  std::shared_ptr<qx::net> net_;
  std::unique_ptr<PRJThermalP> representativePower_;
  std::unique_ptr<PRJSolidCuboid> representative_;
};
