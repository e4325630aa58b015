#include "engine/navigation/Navigation.h"

#include "engine/navigation/NavigationLink.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/navigation/PathSeeker.h"

#include <algorithm>
#include <deque>
#include <vector>

namespace engine
{

namespace
{

// The budget, about half a millisecond.
constexpr int POLYGONS_PER_FRAME = 1500;

std::shared_ptr<NavigationMesh> g_Mesh;
std::vector<NavigationLink*> g_Links;
std::deque<Ref<PathSeeker>> g_Waiting;

} // namespace

NavigationMesh* Navigation::Mesh()
{
	return g_Mesh.get();
}

void Navigation::SetMesh(std::shared_ptr<NavigationMesh> inMesh)
{
	g_Mesh = std::move(inMesh);
	for (NavigationLink* link : std::vector(g_Links))
	{
		link->Apply(true);
	}
}

void Navigation::Register(NavigationLink& inLink)
{
	g_Links.push_back(&inLink);
}

void Navigation::Unregister(NavigationLink& inLink)
{
	std::erase(g_Links, &inLink);
}

void Navigation::Queue(PathSeeker& inSeeker)
{
	g_Waiting.emplace_back(inSeeker);
}

void Navigation::Step()
{
	// Requests made in callbacks wait for the next frame.
	std::size_t left = g_Waiting.size();
	for (int work = 0; left > 0 && work < POLYGONS_PER_FRAME; --left)
	{
		const Ref<PathSeeker> seeker = std::move(g_Waiting.front());
		g_Waiting.pop_front();
		work += seeker ? seeker->Search() : 0;
	}
}

} // namespace engine
