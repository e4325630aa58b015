#pragma once

#include <string>
#include <vector>

// The scenes that the server may load on all peers.
namespace NetScenes
{

#define SCENE(Id, Name) inline constexpr const char* Name = #Name;
#include "game/net/schema/table/Scenes.inc"
#undef SCENE

// Throws if the name or the number, which is inPrefix times 65,536 plus inId, is taken.
void AddScene(int inPrefix, int inId, const std::string& inName);
// In the order in which they were added.
const std::vector<std::string>& AllScenes();

} // namespace NetScenes

// Callbacks of the network layer. Both throw if the scene is not in the list.
namespace NetScenes_Internal
{

int GetSceneIndex(const std::string& inName);
std::string GetSceneName(int inIndex);

} // namespace NetScenes_Internal
