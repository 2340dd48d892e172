#include "localserver/door.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

namespace localserver {
namespace {

// The browser tells whose page it is that calls, and by which name it calls.
bool IsFromHere(const httplib::Request& request) {
  const std::string host = request.get_header_value("Host");
  const std::string name = host.substr(0, host.find(':'));
  if (name != "127.0.0.1" && name != "localhost") return false;
  if (request.has_header("Origin") && request.get_header_value("Origin") != "http://" + host) {
    return false;
  }
  const std::string site = request.get_header_value("Sec-Fetch-Site");
  return site.empty() || site == "none" || site == "same-origin";
}

}  // namespace

Door::Door(httplib::Server& http, int port) {
  // Connections take it over from the port: set later, it comes too late, and each answer waits 40 ms
  // for the client to confirm its head.
  http.set_tcp_nodelay(true);
  socket_t listening = INVALID_SOCKET;
  http.set_socket_options([&listening](socket_t made) {
    httplib::default_socket_options(made);
    listening = made;
  });
  constexpr char kHere[] = "127.0.0.1";
  port_ = port == 0 ? http.bind_to_any_port(kHere) : http.bind_to_port(kHere, port) ? port : -1;
  if (port_ <= 0) throw std::runtime_error("the local server finds no free port");
  constexpr int kWaiting = 128;  // the library lets five callers wait, and a sixth loses a second
  listen(listening, kWaiting);

  http.set_pre_routing_handler(
      [this](const httplib::Request& request, httplib::Response& response) {
        using Handled = httplib::Server::HandlerResponse;
        const bool isFromHere = IsFromHere(request);
        if (isFromHere && isServed(request.path)) return Handled::Unhandled;
        HangUp(response, isFromHere ? 404 : 403);
        return Handled::Handled;
      });
}

std::string Door::Serve(const std::string& paths) {
  served_.emplace_back(paths);
  return paths;
}

bool Door::isServed(const std::string& path) const {
  const auto matches = [&](const std::regex& paths) { return std::regex_match(path, paths); };
  return std::ranges::any_of(served_, matches);
}

// It hangs up on who does not get what he was promised.
void Door::HangUp(httplib::Response& response, int status) {
  response.status = status;
  response.set_content_provider(1, "text/plain",
                                [](std::size_t, std::size_t, httplib::DataSink&) { return false; });
}

// The library does not hand them out: they are those of the program's sockets that have this port.
void Door::CutConnections() const {
  std::error_code error;
  for (const auto& entry : std::filesystem::directory_iterator("/proc/self/fd", error)) {
    const int handle = std::atoi(entry.path().filename().c_str());
    sockaddr_in own{};
    socklen_t size = sizeof own;
    const bool isOurs = getsockname(handle, reinterpret_cast<sockaddr*>(&own), &size) == 0 &&
                        own.sin_family == AF_INET && ntohs(own.sin_port) == port_;
    if (isOurs) shutdown(handle, SHUT_RDWR);
  }
}

}  // namespace localserver
