#pragma once

#include "engine/core/Component.h"

#include <vector>

class Cover;
class GroundCover;

// Generates the cover points of a level along the edges of its navigation mesh, wherever an obstacle gives shelter.
// Groups them together with those placed by level designers.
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
	// Returns nullptr if that spot is useless as a cover.
	GroundCover* Create(const Spot& inSpot);
	// A step aside behind the same obstacle, for enemies who can be shot at only from there. Returns nullptr if there
	// is no such place.
	GroundCover* CreateLinkedCover(GroundCover& inCover);
	void Group(const std::vector<Cover*>& inCovers);

	engine::SceneObject& m_Parent;
};
