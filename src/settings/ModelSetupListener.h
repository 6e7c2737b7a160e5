// Whom the model tells what applying a page of the project's settings changes, with the whole new record. The host owns
// it.
#pragma once

struct GlobalSettingsRecord;
struct GravityRecord;
struct ModelDataRecord;
struct TurbulenceRecord;

class ModelSetupListener {
 public:
  virtual void modelDataChanged(const ModelDataRecord&) {}
  virtual void gravityChanged(const GravityRecord&) {}
  virtual void globalSettingsChanged(const GlobalSettingsRecord&) {}
  virtual void turbulenceChanged(const TurbulenceRecord&) {}

 protected:
  ~ModelSetupListener() = default;
};
