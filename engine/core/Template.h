#pragma once

#include "engine/core/Resources.h"
#include "engine/maths/Quaternion.h"

#include <memory>
#include <string>

namespace engine
{

class SceneObject;
class ValueSource;
struct TemplatePlan;

// A prefab: a scene object with everything below it, stored as data/templates/PATH.xml. Copying the handle is cheap;
// the file is parsed once per process.
class Template
{
public:
	Template() = default;
	// Returns an empty template and logs an error if the file is missing or can't be parsed.
	static Template Load(const std::string& inPath);

	const std::string& Path() const;
	// The name of its root object.
	const std::string& Name() const;
	explicit operator bool() const { return m_Plan != nullptr; }
	bool operator==(const Template&) const = default;

	// The new object's components are created and enabled before the call returns, unless the template stores it as
	// inactive. Without a parent, the object is added to the active scene.
	SceneObject* Instantiate(SceneObject* inParent = nullptr) const;
	SceneObject* Instantiate(const Vector3& inPosition, const Quaternion& inRotation,
	                         SceneObject* inParent = nullptr) const;

	const std::shared_ptr<const TemplatePlan>& Plan() const { return m_Plan; }

private:
	std::shared_ptr<const TemplatePlan> m_Plan;
};

// Lets Resources load templates like any other resource.
template <>
struct ResourceLoader<Template>
{
	static std::shared_ptr<Template> Load(const std::string& inPath);
};

// For component fields that hold a template, given by its path.
void ReadValue(const ValueSource& inSource, Template& outValue);

} // namespace engine
