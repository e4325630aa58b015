/*
 * Reads the XML of templates and scenes into plans, trees of plain data, and builds scene objects
 * from them. FileReader copies in the plans of nested templates and lays the file's own elements
 * over them. Build then creates the objects with their plain values, and FillReferences follows
 * once the whole tree exists. The top object's m_IsBuilding keeps everything inactive until both
 * are done. Template plans are cached and shared between handles, while a scene's plan is used
 * once and dropped.
 */
#include "engine/core/TemplateBuilder.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/core/XmlValue.h"

#include <algorithm>
#include <functional>
#include <map>
#include <optional>

namespace engine
{

// A field that can only be read once the objects exist. It keeps a place in the XML instead of a
// value, so Source has to live as long as the plan, which TemplatePlan::Documents ensures.
struct ReferencePlan
{
	const details::Field* Field;
	const XmlDocument* Source;
	pugi::xml_node Node;
	pugi::xml_attribute Attribute;
	// Levels below the top object of the file that the XML is from, or -1 in a scene. Fields
	// copied from a nested template keep the depth they had there: 0 for its root, even if that
	// root is now a child.
	int Depth;
};

struct ComponentPlan
{
	const ComponentType* Type = nullptr;
	bool IsEnabled = true;
	// Run in this order on every new component. Those from a template come first, so the values of
	// the file that uses it are written after them.
	std::vector<std::function<void(Component&)>> Values;
	std::vector<ReferencePlan> References;
};

struct ObjectPlan
{
	std::string Name = "Object";
	int Layer = 0;
	bool IsActive = true;
	Vector3 Position;
	Quaternion Rotation;
	Vector3 Scale = Vector3::One();
	std::vector<ComponentPlan> Components;
	std::vector<ObjectPlan> Children;
};

struct TemplatePlan
{
	std::string Path;
	std::vector<ObjectPlan> Roots;
	// Includes those of nested templates, because the plans point into them.
	std::vector<std::shared_ptr<const XmlDocument>> Documents;
};

namespace
{

// Parses one file into plans.
class FileReader
{
public:
	FileReader(std::shared_ptr<const XmlDocument> inDocument, bool inIsScene, TemplatePlan& outPlan);

private:
	void ReadObject(pugi::xml_node inNode, int inDepth, ObjectPlan& outPlan);
	void ReadAttributes(pugi::xml_node inNode, ObjectPlan& outPlan);
	void ReadChild(pugi::xml_node inNode, int inDepth, ObjectPlan& outPlan, std::size_t inInherited);
	void ReadComponent(pugi::xml_node inNode, int inDepth, ObjectPlan& outPlan, std::size_t inInherited);
	void ReadField(pugi::xml_node inNode, pugi::xml_attribute inAttribute, int inDepth, ComponentPlan& outPlan);

	template <class Value>
	void Read(pugi::xml_node inNode, const char* inName, Value& outValue)
	{
		// Without the attribute, outValue stays as it is. That is how a default or a value from a
		// template survives.
		if (const pugi::xml_attribute attribute = inNode.attribute(inName))
		{
			ReadValue(XmlValue(*m_Document, inNode, attribute, nullptr, 0), outValue);
		}
	}

	// A fault ends only the step in which it occurs.
	template <class Step>
	void Try(Step inStep)
	{
		try
		{
			inStep();
		}
		catch (const DataError& error)
		{
			Log::Error(error.what());
		}
	}

	[[noreturn]] void Fail(pugi::xml_node inNode, const std::string& inProblem)
	{
		throw DataError(m_Document->Locate(inNode) + inProblem);
	}

	std::shared_ptr<const XmlDocument> m_Document;
	TemplatePlan& m_Plan;
};

FileReader::FileReader(std::shared_ptr<const XmlDocument> inDocument, bool inIsScene, TemplatePlan& outPlan)
    : m_Document(std::move(inDocument)), m_Plan(outPlan)
{
	m_Plan.Documents.push_back(m_Document);
	const pugi::xml_node top = m_Document->Xml.document_element();
	if (!inIsScene)
	{
		ReadObject(top, 0, m_Plan.Roots.emplace_back());
		return;
	}
	for (const pugi::xml_node node : top.children())
	{
		if (node.type() == pugi::node_element)
		{
			// The depth is only needed for templates.
			ReadObject(node, -1, m_Plan.Roots.emplace_back());
		}
	}
}

void FileReader::ReadObject(pugi::xml_node inNode, int inDepth, ObjectPlan& outPlan)
{
	// Template and attributes are one step: if the template can't be used, the attributes are
	// skipped too, but the elements below are still read.
	Try([&] {
		if (std::string_view(inNode.name()) != "Object")
		{
			Fail(inNode, "an Object is expected here, not " + std::string(inNode.name()));
		}
		if (const pugi::xml_attribute path = inNode.attribute("template"))
		{
			const Template inner = Template::Load(path.value());
			if (!inner)
			{
				Fail(inNode, "there is no usable template '" + std::string(path.value()) + "'");
			}
			// A deep copy, so changes made here don't reach the cached plan. It has to precede
			// ReadAttributes, whose values replace those of the copied root. The copied references
			// still point into the inner documents, so this plan must share ownership of them.
			outPlan = inner.Plan()->Roots.front();
			m_Plan.Documents.insert(m_Plan.Documents.end(), inner.Plan()->Documents.begin(),
			                        inner.Plan()->Documents.end());
		}
		ReadAttributes(inNode, outPlan);
	});
	// The components and children so far come from a template. The elements below change them or add to them.
	const std::size_t components = outPlan.Components.size();
	// Counted before the loop, which appends to both lists. Only inherited entries can be matched,
	// so two new siblings with the same name stay two objects.
	const std::size_t children = outPlan.Children.size();
	for (const pugi::xml_node child : inNode.children())
	{
		if (child.type() == pugi::node_element)
		{
			Try([&] {
				if (std::string_view(child.name()) == "Object")
				{
					ReadChild(child, inDepth, outPlan, children);
				}
				else
				{
					ReadComponent(child, inDepth, outPlan, components);
				}
			});
		}
	}
}

void FileReader::ReadAttributes(pugi::xml_node inNode, ObjectPlan& outPlan)
{
	static constexpr std::string_view KNOWN[] = {"name",     "template", "layer", "active",
	                                             "position", "rotation", "scale", "new"};
	for (const pugi::xml_attribute attribute : inNode.attributes())
	{
		if (std::find(std::begin(KNOWN), std::end(KNOWN), attribute.name()) == std::end(KNOWN))
		{
			Fail(inNode, "an object has no attribute '" + std::string(attribute.name()) + "'");
		}
	}
	Read(inNode, "name", outPlan.Name);
	// Read into a copy, so that a value outside the range doesn't reach the plan.
	int layer = outPlan.Layer;
	Read(inNode, "layer", layer);
	if (layer < 0 || layer > 31)
	{
		Fail(inNode, "layer " + std::to_string(layer) + " is not within 0 to 31");
	}
	outPlan.Layer = layer;
	Read(inNode, "active", outPlan.IsActive);
	Read(inNode, "position", outPlan.Position);
	Read(inNode, "rotation", outPlan.Rotation);
	Read(inNode, "scale", outPlan.Scale);
}

void FileReader::ReadChild(pugi::xml_node inNode, int inDepth, ObjectPlan& outPlan, std::size_t inInherited)
{
	// An element with the name of an inherited child changes the first such child. Example: if the
	// template has Lamp and Door, an Object named Lamp changes the first, while one named Box, or
	// a Lamp marked as new, becomes the third child.
	const auto end = outPlan.Children.begin() + static_cast<std::ptrdiff_t>(inInherited);
	const auto known = std::find_if(outPlan.Children.begin(), end, [&](const ObjectPlan& inChild) {
		return inChild.Name == inNode.attribute("name").value() && !inNode.attribute("new").as_bool();
	});
	ReadObject(inNode, inDepth < 0 ? inDepth : inDepth + 1, known != end ? *known : outPlan.Children.emplace_back());
}

void FileReader::ReadComponent(pugi::xml_node inNode, int inDepth, ObjectPlan& outPlan, std::size_t inInherited)
{
	const ComponentType* type = ComponentType::Find(inNode.name());
	if (type == nullptr)
	{
		Fail(inNode, "there is no component '" + std::string(inNode.name()) + "'");
	}
	const auto end = outPlan.Components.begin() + static_cast<std::ptrdiff_t>(inInherited);
	// Components are matched by type, again only among the inherited ones. Two Light elements in
	// an object without a template therefore give two components.
	auto plan = std::find_if(outPlan.Components.begin(), end, [&](const ComponentPlan& inPlan) {
		return inPlan.Type == type && !inNode.attribute("new").as_bool();
	});
	if (plan == end)
	{
		plan = outPlan.Components.insert(outPlan.Components.end(), ComponentPlan{type, true, {}, {}});
	}
	Read(inNode, "enabled", plan->IsEnabled);
	for (const pugi::xml_attribute attribute : inNode.attributes())
	{
		const std::string_view name = attribute.name();
		if (name != "enabled" && name != "new")
		{
			// Each field is a step of its own, so a faulty one doesn't cost the others.
			Try([&] { ReadField(inNode, attribute, inDepth, *plan); });
		}
	}
	for (const pugi::xml_node child : inNode.children())
	{
		if (child.type() == pugi::node_element)
		{
			Try([&] { ReadField(child, {}, inDepth, *plan); });
		}
	}
}

void FileReader::ReadField(pugi::xml_node inNode, pugi::xml_attribute inAttribute, int inDepth, ComponentPlan& outPlan)
{
	// A field comes as an attribute or as a child element. In the second case inAttribute is
	// empty, and inNode is the field itself rather than the component.
	const char* name = inAttribute ? inAttribute.name() : inNode.name();
	const details::Field* field = outPlan.Type->FindField(name);
	if (field == nullptr)
	{
		Fail(inNode, outPlan.Type->Name() + " has no field '" + name + "'");
	}
	// With Parse, the text is converted once, here, and the resulting function is run for each new
	// component. Other fields wait for FillReferences.
	if (field->Parse)
	{
		outPlan.Values.push_back(field->Parse(XmlValue(*m_Document, inNode, inAttribute, nullptr, inDepth)));
	}
	else
	{
		outPlan.References.push_back({field, m_Document.get(), inNode, inAttribute, inDepth});
	}
}

std::shared_ptr<const TemplatePlan> ReadFile(const std::string& inPath, const std::string& inFile)
{
	const std::shared_ptr<const XmlDocument> document = XmlDocument::Load(inFile);
	if (document == nullptr)
	{
		return nullptr;
	}
	const bool isScene = std::string_view(document->Xml.document_element().name()) == "Scene";
	auto plan = std::make_shared<TemplatePlan>();
	plan->Path = inPath;
	FileReader(document, isScene, *plan);
	return plan;
}

// Templates that are being read now, to detect a template that contains itself.
std::vector<std::string> g_Reading;

} // namespace

std::shared_ptr<const TemplatePlan> TemplateBuilder::Load(const std::string& inPath)
{
	static std::map<std::pair<std::string, std::string>, std::shared_ptr<const TemplatePlan>> cache;
	// The data folder is part of the key, because the same path names a different file in another
	// folder.
	const std::pair key(Resources::DataFolder(), inPath);
	if (const auto found = cache.find(key); found != cache.end())
	{
		return found->second;
	}
	const std::optional<std::string> file = Resources::FindFile("templates/" + inPath, {".xml"});
	// A template that is still being read isn't cached yet, so a nested use of it gets here.
	// Example: A holds B and B holds A. g_Reading is then A, B, and the second request for A fails
	// instead of recursing forever.
	if (!file || std::find(g_Reading.begin(), g_Reading.end(), inPath) != g_Reading.end())
	{
		Log::Error(file ? "The template '" + inPath + "' uses itself" : "There is no template '" + inPath + "'");
		return nullptr;
	}
	g_Reading.push_back(inPath);
	std::shared_ptr<const TemplatePlan> plan = ReadFile(inPath, *file);
	g_Reading.pop_back();
	// A null plan from a file that couldn't be loaded is stored too, so later calls return it
	// without another attempt.
	return cache[key] = plan;
}

SceneObject* TemplateBuilder::Build(const TemplatePlan& inPlan, const ObjectPlan& inObject, SceneObject* inParent,
                                    Scene& inScene, bool inIsTop)
{
	auto* object = new SceneObject(inObject.Name, inParent, &inScene);
	// The top object keeps everything below it inactive as well.
	object->m_IsBuilding = inIsTop;
	object->m_Layer = inObject.Layer;
	object->m_IsActiveSelf = inObject.IsActive;
	object->m_LocalPosition = inObject.Position;
	object->m_LocalRotation = inObject.Rotation;
	object->m_LocalScale = inObject.Scale;
	for (const ComponentPlan& plan : inObject.Components)
	{
		Component& component = object->AttachComponent(*plan.Type);
		component.m_IsEnabled = plan.IsEnabled;
		for (const auto& write : plan.Values)
		{
			write(component);
		}
	}
	for (const ObjectPlan& child : inObject.Children)
	{
		Build(inPlan, child, object, inScene, false);
	}
	return object;
}

// Walks the plan and the built objects in parallel: entry i of the plan belongs to component i and
// child i. This holds only if no component or child is added, removed or moved between Build and
// this call.
void TemplateBuilder::FillReferences(const ObjectPlan& inPlan, SceneObject& inObject)
{
	for (std::size_t i = 0; i < inPlan.Components.size(); ++i)
	{
		for (const ReferencePlan& reference : inPlan.Components[i].References)
		{
			try
			{
				reference.Field->Read(
				    *inObject.m_Components[i],
				    XmlValue(*reference.Source, reference.Node, reference.Attribute, &inObject, reference.Depth));
			}
			catch (const DataError& error)
			{
				Log::Error(error.what());
			}
		}
	}
	for (std::size_t i = 0; i < inPlan.Children.size(); ++i)
	{
		FillReferences(inPlan.Children[i], *inObject.m_Children[i]);
	}
}

// Position and rotation must be given together or not at all, as only the position is tested for
// null.
SceneObject* TemplateBuilder::Instantiate(const TemplatePlan& inPlan, SceneObject* inParent, const Vector3* inPosition,
                                          const Quaternion* inRotation)
{
	const ObjectPlan& root = inPlan.Roots.front();
	SceneObject* object = Build(inPlan, root, inParent, inParent != nullptr ? *inParent->m_Scene : Scenes::Active());
	if (inPosition != nullptr)
	{
		// Set while the object is still inactive, so that its components start at the final pose.
		object->SetPose(*inPosition, *inRotation);
	}
	FillReferences(root, *object);
	object->m_IsBuilding = false;
	object->UpdateActive();
	return object;
}

namespace
{
// Plans by scene name, kept from ReadScene until BuildScene takes them out. A null entry means
// that the file is missing or couldn't be loaded.
std::map<std::string, std::shared_ptr<const TemplatePlan>> g_ScenesReadAhead;
} // namespace

void TemplateBuilder::ReadScene(const std::string& inName)
{
	const std::optional<std::string> file = Resources::FindFile("scenes/" + inName, {".xml"});
	g_ScenesReadAhead[inName] = file ? ReadFile(inName, *file) : nullptr;
}

void TemplateBuilder::BuildScene(Scene& inScene)
{
	if (!g_ScenesReadAhead.contains(inScene.Name()))
	{
		ReadScene(inScene.Name());
	}
	// Removed from the cache: a scene is seldom loaded twice in a row, and its plan is large.
	const std::shared_ptr<const TemplatePlan> plan = g_ScenesReadAhead.extract(inScene.Name()).mapped();
	if (plan == nullptr)
	{
		return;
	}
	std::vector<SceneObject*> roots;
	for (const ObjectPlan& root : plan->Roots)
	{
		roots.push_back(Build(*plan, root, nullptr, inScene));
	}
	for (std::size_t i = 0; i < roots.size(); ++i)
	{
		FillReferences(plan->Roots[i], *roots[i]);
	}
	Scenes::OnBuilt(inScene);
	// Activates the whole scene at once, so that the execution order holds across its roots.
	std::vector<Component*> asleep;
	for (SceneObject* root : roots)
	{
		root->m_IsBuilding = false;
		root->UpdateFlags();
		root->CollectAffected(asleep);
	}
	SceneObject::WakeAll(asleep);
}

void TemplateBuilder::Check(const std::string& inFile)
{
	// Read directly, so this file is neither taken from the cache nor put into it, though the
	// templates it uses are.
	const std::shared_ptr<const TemplatePlan> plan = ReadFile(inFile, inFile);
	if (plan == nullptr)
	{
		return;
	}
	Scene scene("");
	std::vector<SceneObject*> roots;
	for (const ObjectPlan& root : plan->Roots)
	{
		roots.push_back(Build(*plan, root, nullptr, scene));
	}
	for (std::size_t i = 0; i < roots.size(); ++i)
	{
		FillReferences(plan->Roots[i], *roots[i]);
	}
	// m_IsBuilding was never cleared on these roots, which kept them inactive. They are deleted
	// while the scene they belong to still exists.
	for (SceneObject* root : roots)
	{
		delete root;
	}
}

Template Template::Load(const std::string& inPath)
{
	Template loaded;
	loaded.m_Plan = TemplateBuilder::Load(inPath);
	return loaded;
}

std::shared_ptr<Template> ResourceLoader<Template>::Load(const std::string& inPath)
{
	// Asked first, because TemplateBuilder::Load logs an error for a missing file, whereas here
	// null is the whole answer.
	const bool isThere = Resources::FindFile("templates/" + inPath, {".xml"}).has_value();
	const Template loaded = isThere ? Template::Load(inPath) : Template();
	return loaded ? std::make_shared<Template>(loaded) : nullptr;
}

const std::string& Template::Path() const
{
	static const std::string none;
	return m_Plan != nullptr ? m_Plan->Path : none;
}

const std::string& Template::Name() const
{
	static const std::string none;
	return m_Plan != nullptr ? m_Plan->Roots.front().Name : none;
}

SceneObject* Template::Instantiate(SceneObject* inParent) const
{
	return m_Plan != nullptr ? TemplateBuilder::Instantiate(*m_Plan, inParent, nullptr, nullptr) : nullptr;
}

SceneObject* Template::Instantiate(const Vector3& inPosition, const Quaternion& inRotation, SceneObject* inParent) const
{
	return m_Plan != nullptr ? TemplateBuilder::Instantiate(*m_Plan, inParent, &inPosition, &inRotation) : nullptr;
}

void ReadValue(const ValueSource& inSource, Template& outValue)
{
	const std::string path = inSource.Text();
	// An empty path is valid and means no template. Only a path that gives no template is a fault.
	outValue = path.empty() ? Template() : Template::Load(path);
	if (!path.empty() && !outValue)
	{
		inSource.Fail("there is no usable template '" + path + "'");
	}
}

} // namespace engine
