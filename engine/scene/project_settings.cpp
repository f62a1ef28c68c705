/*
 * Loads the project's settings as an asset and shares that one object with all callers of Get
 * during a run.
 */
#include "engine/scene/project_settings.h"

#include "engine/core/resources.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"

REGISTER_TYPE(ProjectSettings, "ProjectSettings");

static RunStatic<Shared<ProjectSettings>> s_settings{[] {
  // When loading yields nothing, default settings step in, so Get still has an object to refer to.
  Shared<ProjectSettings> settings = Resources::Load<ProjectSettings>("project.json");
  return settings ? settings : Shared<ProjectSettings>::Make();
}};

void ProjectSettings::Describe(Fields& fields) {
  fields("version", version);
  fields("scenes", scenes);
  fields("layers", layers);
  fields("tags", tags);
  fields("ignoringLayers", ignoringLayers);
}

const ProjectSettings& ProjectSettings::Get() { return **s_settings; }
