#pragma once

#include <memory>

namespace engine
{

class NavigationLink;
class NavigationMesh;
class PathSeeker;

// Pathfinding: the level's navigation mesh and the queue of path requests.
class Navigation
{
public:
	// Returns nullptr if the level has no navigation mesh.
	static NavigationMesh* Mesh();
	static void SetMesh(std::shared_ptr<NavigationMesh> inMesh);

	// Called by NavigationLink and PathSeeker.
	static void Register(NavigationLink& inLink);
	static void Unregister(NavigationLink& inLink);
	static void Queue(PathSeeker& inSeeker);

	// Time slicing: processes the oldest requests until the frame's budget is used up. Called by Frame.
	static void Step();
};

} // namespace engine
