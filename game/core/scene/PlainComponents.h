#pragma once

#include "engine/core/Component.h"

#include <string>

namespace engine
{
class RigidBody;
template <class Record>
class RecordDescription;
} // namespace engine

// Components that scenes fill in and that do nothing by themselves.

// Names the body whose collisions count, and how much its speed does.
class CollisionDetector final : public engine::Component
{
public:
	engine::Ref<engine::RigidBody> m_CharacterController;
	float m_SpeedMultiplier = 0.0f;

	static void Describe(engine::TypeDescription& outType);
};

// Marks an object that carries a player along.
class MovePlayer final : public engine::Component
{
};

// Something that is set off once by somebody else.
class OneShotComponent : public engine::Component
{
public:
	virtual void DoOneShot() = 0;
};

// How one layered picture file is brought into the game.
struct PsdImportData
{
	std::string m_SourceFileName;
	std::string m_TargetPath;
	bool m_DisableAlpha = false;

	static void Describe(engine::RecordDescription<PsdImportData>& outRecord);
};

// Keeps from which layers of a drawing a screen was made.
class PsdImportDataHolder final : public engine::Component
{
public:
	std::vector<PsdImportData> m_ImportData;

	static void Describe(engine::TypeDescription& outType);
};
