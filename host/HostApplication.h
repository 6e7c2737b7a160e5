// The application without windows: it has one project open at a time, and commands reach that one through here.
#pragma once

#include <functional>
#include <memory>

#include "HeadlessHost.h"
#include "HostLibraries.h"
#include "HostProjectManager.h"
#include "zynscript/Command.h"

// Answers each request for a manager, either from the open project or from a member of its own.
// What depends on a project is looked up through open_ at each call, so a reference fetched before
// a change of project still belongs to the former one. The libraries, the projects, the window,
// the processes, the tester and the view belong to the application and outlast such a change.
class HostApplication final : public zyninterface::GuiInterfaceManager {
 public:
  HostApplication();
  ~HostApplication() override;

  // A reference from here survives one later change of project and dies with the second. The
  // getters below dereference open_ without a check, so it must never be replaced by null.
  HeadlessHost& open() const { return *open_; }
  // Takes the place of the open project, which stays in memory until the next call: commands still refer to it, and are
  // dropped before that.
  void open(std::unique_ptr<HeadlessHost> project);

  // May stay empty: closing then has no effect.
  std::function<void()> whenClosed;  // by a command

  zyninterface::GuiGeometryNodeInterfaceManager& getGuiGeometryNodeInterfaceManager() override {
    return open_->getGuiGeometryNodeInterfaceManager();
  }
  zyninterface::GuiAttributeInterfaceManager& getGuiAttributeInterfaceManager() override {
    return open_->getGuiAttributeInterfaceManager();
  }
  HostLibraryManager& getGuiLibraryInterfaceManager() override { return libraries_; }
  HostProjectManager& getGuiProjectInterfaceManager() override { return projects_; }
  zyninterface::GuiSolutionControlInterfaceManager& getGuiSolutionControlInterfaceManager() override {
    return open_->getGuiSolutionControlInterfaceManager();
  }
  zyninterface::GuiModelConfigInterfaceManager& getGuiModelConfigInterfaceManager() override {
    return open_->getGuiModelConfigInterfaceManager();
  }
  zyninterface::GuiUnitsInterfaceManager& getGuiUnitsInterfaceManager() override {
    return open_->getGuiUnitsInterfaceManager();
  }
  zyninterface::GuiUserPreferencesInterfaceManager& getGuiUserPreferencesInterfaceManager() override {
    return open_->getGuiUserPreferencesInterfaceManager();
  }
  zyninterface::GuiConcentrationsInterfaceManager& getGuiConcentrationsInterfaceManager() override {
    return open_->getGuiConcentrationsInterfaceManager();
  }
  zyninterface::GuiTransientSolutionInterfaceManager& getGuiTransientSolutionInterfaceManager() override {
    return open_->getGuiTransientSolutionInterfaceManager();
  }
  zyninterface::GuiGroupInterfaceManager& getGuiGroupInterfaceManager() override {
    return open_->getGuiGroupInterfaceManager();
  }
  zyninterface::GuiSystemMessageInterfaceManager& getGuiSystemMessageInterfaceManager() override { return window_; }
  zyninterface::GuiCommsInterfaceManager& getGuiCommsInterfaceManager() override { return processes_; }
  zyninterface::GuiCalibrationSetupInterfaceManager& getGuiCalibrationSetupInterfaceManager() override {
    return tester_;
  }
  zyninterface::GuiZoomInInterfaceManager& getGuiZoomInInterfaceManager() override { return view_; }

 private:
  struct Window final : zyninterface::GuiSystemMessageInterfaceManager {
    explicit Window(HostApplication& application) : application(application) {}
    // Ends nothing by itself. It passes the wish on to whoever set the callback.
    void closeMainWindow() override {
      if (application.whenClosed) application.whenClosed();
    }
    HostApplication& application;
  };

  // What a program without windows does not have.
  struct Tester final : zyninterface::GuiCalibrationSetupInterfaceManager {
    // The note gives the reason and false makes it a refusal. Neither argument is touched.
    bool doCalibrationSetup(const zyninterface::CalibrationSetupMessage&, zyninterface::HeldCalibration&) override {
      zynscript::note("there is no thermal transient tester");
      return false;
    }
  };
  struct View final : zyninterface::GuiZoomInInterfaceManager {
    bool requestZoomIn(const std::string&, bool) override {
      zynscript::note("there is no view to zoom in");
      return false;
    }
  };

  // Members are destroyed from the last to the first, so the managers below go before the
  // projects, and the former project before the open one. Until the first change of project
  // before_ is null.
  std::unique_ptr<HeadlessHost> open_ = std::make_unique<HeadlessHost>(), before_;
  // Receives the application while that is still being built: open_ exists by then, but libraries_
  // and the members after it do not.
  HostProjectManager projects_{*this};
  HostLibraryManager libraries_;
  Window window_{*this};
  zyninterface::GuiCommsInterfaceManager processes_;  // it has none, but knows who asks for them
  Tester tester_;
  View view_;
};
