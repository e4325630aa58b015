#pragma once

#include "engine/core/Template.h"

#include <string>

namespace engine
{

class Scene;
class SceneObject;

// Turns the XML files of templates and scenes into objects. A file's elements are `Object`s and components:
//
//     <Object name="Crate" layer="23" position="0 1 0" rotation="0 90 0" scale="1 1 1" active="false">
//         <RigidBody Mass="2"/>
//         <Drill m_Index="1" m_Body="Body/Bit">
//             <m_Times><Item>30</Item><Item>45</Item></m_Times>
//         </Drill>
//         <Object name="Lamp" template="Lamps/Big"><Light Range="4"/></Object>
//     </Object>
//
// An object with a template starts as a copy of it. Components and children that the template has are changed, those
// marked `new="true"` are added. Paths are relative to the object that holds the component; "/" starts at the top of
// the file. A fault is logged with file and line, and only its field or element is skipped.
class TemplateBuilder
{
public:
	static std::shared_ptr<const TemplatePlan> Load(const std::string& inPath);
	static SceneObject* Instantiate(const TemplatePlan& inPlan, SceneObject* inParent, const Vector3* inPosition,
	                                const Quaternion* inRotation);
	// Parses the file ahead of BuildScene, which then takes less time.
	static void ReadScene(const std::string& inName);
	static void BuildScene(Scene& inScene);

	// Validates the file of a template or scene: builds its objects and resolves all references without activating
	// anything. Logs every fault.
	static void Check(const std::string& inFile);

private:
	static SceneObject* Build(const TemplatePlan& inPlan, const struct ObjectPlan& inObject, SceneObject* inParent,
	                          Scene& inScene, bool inIsTop = true);
	static void FillReferences(const struct ObjectPlan& inPlan, SceneObject& inObject);
};

} // namespace engine
