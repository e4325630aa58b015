#pragma once

#include "engine/net/NetEntity.h"

class CreateBulletEvent;
class Player_DamageEvent;
class Player_FlashEvent;
class Player_InvulnerabilityEvent;
class Player_JammerEvent;

// What an entity's behaviour implements to hear of the events that name the entity.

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

// T is one of the interfaces above, or a behaviour itself. None when the entity has no such thing.
template <class T>
T* GetHandlingState(const engine::NetEntity* inEntity)
{
	return inEntity != nullptr ? inEntity->GetComponent<T>() : nullptr;
}

} // namespace NetGetHandlingState
