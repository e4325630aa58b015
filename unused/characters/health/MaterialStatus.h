/*
 * Declares an ObjectStatus that listens to its own damage event and tints one material in
 * response.
 */
#pragma once

#include "engine/maths/Shapes.h"
#include "game/characters/health/ObjectStatus.h"

namespace engine
{
class Renderer;
}

// Object with a material that flashes with every hit.
class MaterialStatus final : public ObjectStatus
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;

private:
	void HandleDamage(float, float, float, DamageType, const HitInfo*, bool);
	engine::Task Flash(int inId);

	int m_MaterialIndex = 0;
	engine::Color m_Color;

	engine::Ref<engine::Renderer> m_Renderer;
	// Number of the latest flash. A running flash stops when its own number differs.
	int m_CoroutineID = 0;
};
