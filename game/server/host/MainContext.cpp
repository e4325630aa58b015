#include "game/server/host/MainContext.h"

#include "engine/core/ComponentType.h"
#include "game/server/host/Signals.h"

namespace
{

const engine::Registration<MainContextView> MAIN_CONTEXT_VIEW_REGISTRATION("MainContextView");

} // namespace

MainContext::MainContext(std::vector<ContextPackage*> inPackages) : m_Packages(std::move(inPackages))
{
}

void MainContext::Start(const std::vector<View*>& inViews)
{
	m_Commands.Bind<StartGameServerSignal>();
	for (ContextPackage* package : m_Packages)
	{
		package->MapBindings(m_Commands, m_Injection, m_Mediation);
	}
	for (ContextPackage* package : m_Packages)
	{
		package->PostBindings(m_Commands, m_Injection, m_Mediation);
	}
	for (const View* view : inViews)
	{
		m_Mediation.Mediate(*view);
	}

	m_Injection.GetInstance<LogSignal>()(LoggerTypes::Info, "Launch from MainGameServer Context.");
	for (ContextPackage* package : m_Packages)
	{
		package->Launch(m_Injection);
	}
	m_Injection.GetInstance<PlayFabServerStartupCompleteSignal>().Add(
	    [this](ServerSettingsData& inSettings) { OnPlayFabServerStartup(inSettings); });
	m_Injection.GetInstance<PlayFabServerStartupSignal>()();
}

void MainContext::OnPlayFabServerStartup(ServerSettingsData&)
{
	m_Injection.GetInstance<SetupNetSessioningSignal>()();
	m_Injection.GetInstance<StartGameServerSignal>()();
}

void MainContextView::HandleCreated()
{
	m_Packages = Holder().GetComponentsInChildren<ContextPackage>();
	m_Context = std::make_unique<MainContext>(m_Packages);
	m_Context->Start(Holder().GetComponentsInChildren<View>());
	Holder().SurviveSceneLoads();
}
