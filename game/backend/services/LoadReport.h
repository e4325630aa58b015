#pragma once

#include <memory>
#include <string>

// Reports one request of a load: raises `PfDataReceived` or `PfDataFailed` exactly once, in any case. Screens listen to
// these messages as well, so they are also raised for requests outside of a load. Copies stand for the same request.
class LoadReport
{
public:
	explicit LoadReport(std::string inLabel);

	void Received() const { m_State->Announce(true); }
	void Failed() const { m_State->Announce(false); }

	// Requests created between these two calls belong to one pass of a load. Older ones no longer count.
	static void BeginPass();
	static void EndPass();
	// For listeners of the messages: false if the reported request does not belong to the current pass.
	static bool IsOfPresentPass() { return !s_IsForeign; }

private:
	struct State
	{
		std::string Label;
		int Pass = 0;
		bool IsAnnounced = false;

		~State(); // reports a failure if nothing was reported
		void Announce(bool inIsReceived);
	};

	std::shared_ptr<State> m_State;

	static inline int s_Pass = 0;
	static inline bool s_IsSending = false;
	static inline bool s_IsForeign = false;
};
