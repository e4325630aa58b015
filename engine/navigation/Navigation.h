#pragma once

#include <memory>

namespace engine
{

class NavigationLink;
class NavigationMesh;
class PathSeeker;

// The ground of the level that is played, and the searches that wait for their turn.
class Navigation
{
public:
	// None when the level has no ground to search on.
	static NavigationMesh* Mesh();
	static void SetMesh(std::shared_ptr<NavigationMesh> inMesh);

	// For links and seekers alone.
	static void Register(NavigationLink& inLink);
	static void Unregister(NavigationLink& inLink);
	static void Queue(PathSeeker& inSeeker);

	// For the frame alone: answers the oldest questions, as many as a frame has time for.
	static void Step();
};

} // namespace engine
