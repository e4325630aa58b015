#include "service/Backend.h"
#include "service/calls/Call.h"
#include "service/calls/Errors.h"
#include "service/functions/Function.h"
#include "service/functions/Progress.h"

#include <nlohmann/json.hpp>

namespace service
{

namespace
{

std::string AnswerOf(const std::string& inFunction, const Json& inResult)
{
	return Json{{"FunctionName", inFunction}, {"FunctionResult", inResult}}.dump();
}

const Function& FunctionFor(const CallRequest& inRequest, const std::string& inName)
{
	const Function* function = FindFunction(inName);
	const bool isServer = inRequest.Player == 0;
	const bool isAllowed = function != nullptr && (function->Caller == FunctionCaller::Both ||
	                                               (function->Caller == FunctionCaller::Server) == isServer);
	if (!isAllowed)
	{
		throw ScriptError("there is no such function for this caller");
	}
	return *function;
}

Json Run(const CallRequest& inRequest, const std::string& inName)
{
	const Function& function = FunctionFor(inRequest, inName);
	const auto given = inRequest.Given.find("FunctionParameter");
	const Json none;
	const Parameters parameters(given != inRequest.Given.end() ? *given : none);
	const bool isNamed = inRequest.Player == 0 && function.PlayerKey != nullptr;
	Account player(inRequest.Now, isNamed ? PlayerIdFromText(parameters.Text(function.PlayerKey)) : inRequest.Player);
	if (isNamed && !player.Exists())
	{
		throw ScriptError("there is no such player");
	}
	if (player.Exists())
	{
		CatchUpWithSeason(inRequest.Now, player);
	}
	FunctionCall call{inRequest.Service, inRequest.Now, player, parameters, inRequest.Title};
	Json result = function.Run(call);
	player.Save();
	return result;
}

std::string ExecuteCloudScript(const CallRequest& inRequest)
{
	const std::string name = inRequest.Text("FunctionName");
	try
	{
		return AnswerOf(name, Run(inRequest, name));
	}
	catch (const RuleBroken&)
	{
		throw Refusal(AnswerOf(name, {{"Error", true}}));
	}
	catch (const ScriptError& error)
	{
		const Json problem = {{"Error", "ScriptError"}, {"Message", error.what()}, {"StackTrace", name}};
		throw Refusal(Json{{"FunctionName", name}, {"Error", problem}}.dump());
	}
}

constexpr Call FUNCTION_CALLS[] = {
    {"ExecuteCloudScript", CallFor::PlayerOrServer, ExecuteCloudScript},
};

} // namespace

std::span<const Call> FunctionCalls()
{
	return FUNCTION_CALLS;
}

} // namespace service
