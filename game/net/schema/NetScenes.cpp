#include "game/net/schema/NetScenes.h"

#include <map>
#include <stdexcept>

namespace
{

struct SceneTable
{
	SceneTable()
	{
#define SCENE(Id, Name) Add(0, Id, #Name);
#include "game/net/schema/table/Scenes.inc"
		// Add new maps here, as SCENE(28, OldMill). Only scenes that code names belong in the table above, because many
		// files include its constants.
#undef SCENE
	}

	void Add(int inPrefix, int inId, const std::string& inName)
	{
		const int index = inPrefix * 65536 + inId;
		if (Indices.contains(inName) || Names.contains(index))
		{
			throw std::invalid_argument("the scene " + inName + " or its number is in the list already");
		}
		Indices.emplace(inName, index);
		Names.emplace(index, inName);
		InOrder.push_back(inName);
	}

	std::map<std::string, int> Indices;
	std::map<int, std::string> Names;
	std::vector<std::string> InOrder;
};

SceneTable& Table()
{
	static SceneTable table;
	return table;
}

} // namespace

void NetScenes::AddScene(int inPrefix, int inId, const std::string& inName)
{
	Table().Add(inPrefix, inId, inName);
}

const std::vector<std::string>& NetScenes::AllScenes()
{
	return Table().InOrder;
}

int NetScenes_Internal::GetSceneIndex(const std::string& inName)
{
	return Table().Indices.at(inName);
}

std::string NetScenes_Internal::GetSceneName(int inIndex)
{
	return Table().Names.at(inIndex);
}
