#include "game/net/schema/WorldDataHash.h"

#include "engine/core/Fields.h"
#include "engine/core/Resources.h"
#include "engine/core/XmlElement.h"
#include "game/net/schema/Digest.h"
#include "game/net/schema/NetScenes.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <vector>

using engine::XmlElement;

namespace
{

// Reads scenes and templates as engine::TemplateBuilder does: an object begins as a copy of its template, and its own
// attributes and children override those with the same name. All values stay texts, because parsed numbers could differ
// between machines.
class FileReader
{
public:
	// Reads each file once. A template that uses itself is empty there.
	const XmlElement& Read(const std::string& inFile)
	{
		const auto [known, isNew] = m_Files.try_emplace(inFile);
		if (isNew)
		{
			std::ifstream file(inFile);
			XmlElement whole;
			try
			{
				Apply(XmlElement::Parse({std::istreambuf_iterator<char>(file), {}})->Children.front(), whole);
			}
			catch (const engine::DataError&)
			{
				// The game logs the error when it loads the file, and goes on as well.
			}
			known->second = std::move(whole);
		}
		return known->second;
	}

private:
	void Apply(const XmlElement& inChange, XmlElement& outThing)
	{
		if (const std::string* path = inChange.Attribute("template"))
		{
			outThing = Read(engine::Resources::FindFile("templates/" + *path, {".xml"}).value_or(*path));
		}
		outThing.Name = inChange.Name;
		for (const auto& attribute : inChange.Attributes)
		{
			// An overridden attribute keeps its position, because the hash depends on the order.
			const auto known = std::find_if(outThing.Attributes.begin(), outThing.Attributes.end(),
			                                [&](const auto& inOld) { return inOld.first == attribute.first; });
			if (known != outThing.Attributes.end())
			{
				known->second = attribute.second;
			}
			else
			{
				outThing.Attributes.push_back(attribute);
			}
		}
		const std::size_t inherited = outThing.Children.size();
		for (const XmlElement& child : inChange.Children)
		{
			const auto end = outThing.Children.begin() + static_cast<std::ptrdiff_t>(inherited);
			const auto known = std::find_if(outThing.Children.begin(), end, [&](const XmlElement& inOld) {
				return inOld.Name == child.Name && NameOf(inOld) == NameOf(child) && !child.Attribute("new");
			});
			Apply(child, known != end ? *known : outThing.Children.emplace_back());
		}
	}

	static std::string NameOf(const XmlElement& inObject)
	{
		const std::string* name = inObject.Attribute("name");
		return name != nullptr ? *name : std::string();
	}

	std::map<std::string, XmlElement> m_Files;
};

bool IsRelevant(const XmlElement& inElement)
{
	if (inElement.Name == "Object" || inElement.Name == "Scene")
	{
		return std::any_of(inElement.Children.begin(), inElement.Children.end(), &IsRelevant);
	}
	return inElement.Name.ends_with("Collider") || inElement.Name == "CharacterController" ||
	       inElement.Name == "NetEntity";
}

// Includes the parent objects, because they determine the position.
void AddRelevant(Digest& outDigest, const XmlElement& inElement)
{
	if (!IsRelevant(inElement))
	{
		return;
	}
	outDigest.Add(inElement.Name);
	for (const auto& [name, value] : inElement.Attributes)
	{
		outDigest.Add(name);
		outDigest.Add(value);
	}
	for (const XmlElement& child : inElement.Children)
	{
		AddRelevant(outDigest, child);
	}
	outDigest.Add("end");
}

// Objects that are created during a match come from templates.
std::vector<std::string> AllTemplates()
{
	std::vector<std::string> files;
	for (const auto& entry :
	     std::filesystem::recursive_directory_iterator(engine::Resources::DataFolder() + "/templates"))
	{
		if (entry.path().extension() == ".xml")
		{
			files.push_back(entry.path().string());
		}
	}
	// The order of the directory entries differs between machines.
	std::sort(files.begin(), files.end());
	return files;
}

} // namespace

std::string WorldDataHash::Hash()
{
	std::vector<std::string> files = AllTemplates();
	for (const std::string& scene : NetScenes::AllScenes())
	{
		// Some scenes have an ID, but no file.
		if (const auto file = engine::Resources::FindFile("scenes/" + scene, {".xml"}))
		{
			files.push_back(*file);
		}
	}
	Digest digest;
	FileReader reader;
	for (const std::string& file : files)
	{
		AddRelevant(digest, reader.Read(file));
	}
	return digest.Text();
}
