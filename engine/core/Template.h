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

// A scene object with everything below it, stored as data/templates/PATH.xml. Copying the handle is cheap; the
// file is parsed once a process.
class Template
{
public:
	Template() = default;
	// None, and one logged error, when the file is missing or faulty.
	static Template Load(const std::string& inPath);

	const std::string& Path() const;
	// The name of its root object.
	const std::string& Name() const;
	explicit operator bool() const { return m_Plan != nullptr; }
	bool operator==(const Template&) const = default;

	// The new object's components have been created and enabled when the call returns, unless the template
	// stores it inactive. Without a parent it stands in the active scene.
	SceneObject* Instantiate(SceneObject* inParent = nullptr) const;
	SceneObject* Instantiate(const Vector3& inPosition, const Quaternion& inRotation,
	                         SceneObject* inParent = nullptr) const;

	const std::shared_ptr<const TemplatePlan>& Plan() const { return m_Plan; }

private:
	std::shared_ptr<const TemplatePlan> m_Plan;
};

// So that a template can be loaded like any other resource.
template <>
struct ResourceLoader<Template>
{
	static std::shared_ptr<Template> Load(const std::string& inPath);
};

// A field of a component can hold a template by its path.
void ReadValue(const ValueSource& inSource, Template& outValue);

} // namespace engine
