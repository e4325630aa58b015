#pragma once

#include "engine/core/Component.h"

#include <string>

namespace engine
{
class RigidBody;
template <class Record>
class RecordDescription;
} // namespace engine

// Types that store something, or only mark an object, and have no behaviour of their own.

// Names the body whose collisions count, and scales the effect of its speed.
class CollisionDetector final : public engine::Component
{
public:
	engine::Ref<engine::RigidBody> m_CharacterController;
	float m_SpeedMultiplier = 0.0f;

	static void Describe(engine::TypeDescription& outType);
};

// Marks an object that carries players along.
class MovePlayer final : public engine::Component
{
};

// Import settings of a layered image file.
struct PsdImportData
{
	std::string m_SourceFileName;
	std::string m_TargetPath;
	bool m_DisableAlpha = false;

	static void Describe(engine::RecordDescription<PsdImportData>& outRecord);
};

// Stores from which image layers a screen was made.
class PsdImportDataHolder final : public engine::Component
{
public:
	std::vector<PsdImportData> m_ImportData;

	static void Describe(engine::TypeDescription& outType);
};

// Message of the latest error.
struct LastError
{
	static inline std::string Message;
};
