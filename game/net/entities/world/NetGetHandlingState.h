#pragma once

#include "engine/net/NetEntity.h"

class CreateBulletEvent;
class Player_DamageEvent;
class Player_FlashEvent;
class Player_InvulnerabilityEvent;
class Player_JammerEvent;

// Interfaces by which an entity's behaviour receives the events that name the entity.

class INetStateHandleBullet
{
public:
	virtual void HandleBulletEvent(CreateBulletEvent& inEvent) = 0;

protected:
	~INetStateHandleBullet() = default;
};

class INetStateHandleDamage
{
public:
	virtual void HandleDamageEvent(Player_DamageEvent& inEvent) = 0;

protected:
	~INetStateHandleDamage() = default;
};

class INetStateHandleFlash
{
public:
	virtual void HandleFlashEvent(Player_FlashEvent& inEvent) = 0;

protected:
	~INetStateHandleFlash() = default;
};

class INetStateHandleInvulnerability
{
public:
	virtual void HandleInvulnerabilityEvent(Player_InvulnerabilityEvent& inEvent) = 0;

protected:
	~INetStateHandleInvulnerability() = default;
};

class INetStateHandleJammer
{
public:
	virtual void HandleJammerEvent(Player_JammerEvent& inEvent) = 0;

protected:
	~INetStateHandleJammer() = default;
};

namespace NetGetHandlingState
{

// T is one of the interfaces above, or a behaviour itself. Returns nullptr if the entity has no such component.
template <class T>
T* GetHandlingState(const engine::NetEntity* inEntity)
{
	return inEntity != nullptr ? inEntity->GetComponent<T>() : nullptr;
}

} // namespace NetGetHandlingState
