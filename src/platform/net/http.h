// http.h
// Fetches an address: http, https or a local file. Any number of transfers run side by side; nobody
// waits for a slow name server, a silent server or another transfer.
//
//   http->Fetch({.address = line + "ok.txt"}, {this, &Probe::OnAnswer});
//
// Each fetch ends in one answer, after the call that started it. Cancelling its handle ends it
// without one. Nothing is cached or tried again, and there are no cookies.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/events/callback.h"
#include "base/life/scope.h"
#include "base/text/bytes.h"
#include "base/time/time.h"
#include "platform/storage/files.h"

namespace platform::net {

enum class Method { Get, Post };

struct Request {
  std::string address;  // a relative path or file address reads a file
  Method method = Method::Get;
  // What is sent. Fields keep their order: a Post has them as its body, a Get behind its address.
  std::vector<std::pair<std::string, std::string>> form;
  std::string body;
  std::string contentType = "application/octet-stream";

  // Limits in ms, 0 = none; each ends the transfer with the error kTimeOut.
  int firstByteMs = 10'000;  // until the first byte, name look-up and connecting included
  int idleMs = 30'000;       // between two bytes
  int totalMs = 0;
  // Bytes a second, over half a minute at a time; 0 = none. Ends the transfer in the same way.
  int leastSpeed = 0;
  std::int64_t maxBytes = 64 << 20;
};

inline constexpr char kTimeOut[] = "Time out";
inline constexpr int kLeastDownload = 500;  // a `leastSpeed` that the worst phone line still has

struct Response {
  bool ok = false;  // the whole body came with a status of 200 to 299, or the file was read
  int status = 0;   // 0 for files and when no server answered
  base::Ref<base::Bytes> bytes;  // never null
  std::string error;             // empty only when ok
};

class Http {
 public:
  using Answer = base::Callback<const Response&>;
  // Bytes so far and in all (0 while unknown); at most once a frame, the last time just before the
  // answer.
  using Progress = base::Callback<std::int64_t, std::int64_t>;

  virtual ~Http() = default;
  virtual base::Handle<> Fetch(Request request, Answer answer, Progress progress = {}) = 0;
};

// The real one; tests of upper rooms may bring their own.
std::unique_ptr<Http> OpenHttp(base::Time& time, storage::Files& files);

}  // namespace platform::net
