// A request to save the open project under a new name: filed under a category, or written into a solution directory.
#pragma once

#include <string>
#include <utility>

// Carries the answers of such a request as they were given. The fields are private and have
// getters only, so whoever receives the request reads it but does not alter single values.
class ProjectSaveData {
 public:
  // The texts are moved into the fields, so temporaries are not copied. Nothing is checked here:
  // an empty name, directory or category is kept as it is.
  ProjectSaveData(std::string projectName, std::string projectTitle, std::string projectNotes, bool saveToCategory,
                  std::string solutionDirectory, std::string projectCategory, bool saveWithResults)
      : projectName_(std::move(projectName)),
        projectTitle_(std::move(projectTitle)),
        projectNotes_(std::move(projectNotes)),
        saveToCategory_(saveToCategory),
        solutionDirectory_(std::move(solutionDirectory)),
        projectCategory_(std::move(projectCategory)),
        saveWithResults_(saveWithResults) {}

  const std::string& getProjectName() const { return projectName_; }
  const std::string& getProjectTitle() const { return projectTitle_; }
  const std::string& getProjectNotes() const { return projectNotes_; }
  bool isSaveToCategory() const { return saveToCategory_; }  // else into the directory
  const std::string& getSolutionDirectory() const { return solutionDirectory_; }
  const std::string& getProjectCategory() const { return projectCategory_; }
  bool isSaveWithResults() const { return saveWithResults_; }

 private:
  std::string projectName_, projectTitle_, projectNotes_;
  // Decides which destination counts. The other one is stored and returned all the same, so ask
  // this first.
  bool saveToCategory_;
  std::string solutionDirectory_, projectCategory_;
  bool saveWithResults_;
};
