#pragma once

#include "engine/core/Component.h"

#include <vector>

class Cover;
class GroundCover;

// Finds the covers of a level by itself, where its walkable ground ends at something that shelters, and gathers them in
// groups, together with those that the level's makers have placed.
class CoverGenerator
{
public:
	explicit CoverGenerator(engine::SceneObject& inParent) : m_Parent(inParent) {}

	// Needs the level's navigation mesh.
	void Find();

private:
	struct Spot
	{
		engine::Vector3 Position;
		engine::Vector3 Forward;
	};

	std::vector<Spot> FindSpots() const;
	// None when the place is no good.
	GroundCover* Create(const Spot& inSpot);
	// A step aside along the same shelter, for enemies who can be shot at from there only.
	GroundCover* CreateLinkedCover(GroundCover& inCover);
	void Group(const std::vector<Cover*>& inCovers);

	engine::SceneObject& m_Parent;
};
