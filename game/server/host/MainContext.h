#pragma once

#include "engine/core/Component.h"
#include "game/server/host/Context.h"

#include <memory>
#include <vector>

class ServerSettingsData;

// A part of the server's start-up, on the context's object or below it. All packages do the first step, then all the
// next.
class ContextPackage : public engine::Component
{
public:
	virtual void MapBindings(CommandBinder&, InjectionBinder&, MediationBinder&) {}
	virtual void PostBindings(CommandBinder&, InjectionBinder&, MediationBinder&) {}
	virtual void Launch(InjectionBinder&) {}
};

// Binds everything together and sets the start-up off.
class MainContext
{
public:
	explicit MainContext(std::vector<ContextPackage*> inPackages);

	void Start(const std::vector<View*>& inViews);
	InjectionBinder& Injection() { return m_Injection; }

private:
	void OnPlayFabServerStartup(ServerSettingsData& inSettings);

	std::vector<ContextPackage*> m_Packages;
	InjectionBinder m_Injection;
	CommandBinder m_Commands{m_Injection};
	MediationBinder m_Mediation;
};

// The server's context; its object lives as long as the process.
class MainContextView final : public engine::Component
{
public:
	void HandleCreated() override;

	const std::vector<ContextPackage*>& Packages() const { return m_Packages; }
	MainContext& Context() const { return *m_Context; }

private:
	std::vector<ContextPackage*> m_Packages;
	std::unique_ptr<MainContext> m_Context;
};

// What a view, or any other component below the context's object, gets from there.
template <class T>
T& Injected(const engine::Component& inComponent)
{
	return inComponent.GetComponentInParents<MainContextView>()->Context().Injection().GetInstance<T>();
}
