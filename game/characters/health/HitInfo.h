#pragma once

#include "engine/animation/BodyBone.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/defs/weapons/WeaponDefs.h"

class BasicBrain;

// Attacker, position and direction of a hit.
template <class T_Brain>
struct HitInfoTemplate
{
	HitInfoTemplate(T_Brain* inSourceBrain, engine::SceneObject* inSource, const engine::Vector3& inPosition,
	                const engine::Vector3& inDirection, const engine::Vector3& inNormal)
	    : m_Position(inPosition), m_Direction(inDirection), m_Normal(inNormal), m_SourceBrain(inSourceBrain),
	      m_Source(inSource)
	{
	}
	HitInfoTemplate(T_Brain* inSourceBrain, engine::SceneObject* inSource, const engine::Vector3& inDirection,
	                const DestructionDefs::RaycastHit& inHit)
	    : HitInfoTemplate(inSourceBrain, inSource, inHit.point, inDirection, inHit.normal)
	{
	}

	engine::Vector3 m_Position;
	engine::Vector3 m_Direction; // zero if there is none
	engine::Vector3 m_Normal;
	engine::Ref<T_Brain> m_SourceBrain; // the attacker
	engine::Ref<engine::SceneObject> m_Source;
};

// Describes a weapon's hit. Passed along with the damage; copy it to keep it.
struct HitInfo : HitInfoTemplate<BasicBrain>
{
	HitInfo(BasicBrain* inSourceBrain, engine::SceneObject* inSource, const engine::Vector3& inPosition,
	        const engine::Vector3& inDirection, const engine::Vector3& inNormal, WeaponDefs::WeaponID inWeapon);

	WeaponDefs::WeaponID m_WeaponID;
	int WeaponLevel = 0;
	engine::BodyBone m_BoneType = engine::BodyBone::Hips; // set by the weapon when known
};
