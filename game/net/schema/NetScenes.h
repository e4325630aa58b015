#pragma once

#include <string>
#include <vector>

// The scenes that the server may take all peers to.
namespace NetScenes
{

#define SCENE(Id, Name) inline constexpr const char* Name = #Name;
#include "game/net/schema/table/Scenes.inc"
#undef SCENE

// Throws when the name or the number, which is the prefix times 65,536 plus the id, is taken.
void AddScene(int inPrefix, int inId, const std::string& inName);
// In the order in which they were added.
const std::vector<std::string>& AllScenes();

} // namespace NetScenes

// What the network layer asks. Both throw for what is not in the list.
namespace NetScenes_Internal
{

int GetSceneIndex(const std::string& inName);
std::string GetSceneName(int inIndex);

} // namespace NetScenes_Internal
