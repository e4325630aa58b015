#pragma once

#include "engine/core/Component.h"
#include "game/server/host/Context.h"

#include <memory>
#include <vector>

class ServerSettingsData;

// A module of the server's start-up, on the context's object or below it. All packages run one step before the next
// step begins.
class ContextPackage : public engine::Component
{
public:
	virtual void MapBindings(CommandBinder&, InjectionBinder&, MediationBinder&) {}
	virtual void PostBindings(CommandBinder&, InjectionBinder&, MediationBinder&) {}
	virtual void Launch(InjectionBinder&) {}
};

// Binds all packages and then triggers the start-up.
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

// The server's context. Its object survives scene loads.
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

// Returns the context's instance of a class, for views and other components below the context's object.
template <class T>
T& Injected(const engine::Component& inComponent)
{
	return inComponent.GetComponentInParents<MainContextView>()->Context().Injection().GetInstance<T>();
}
