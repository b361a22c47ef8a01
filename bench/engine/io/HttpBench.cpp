#include <benchmark/benchmark.h>

#include "engine/io/HttpClient.h"
#include "engine/testing/Await.h"
#include "engine/testing/LocalHttpServer.h"

namespace engine {
namespace {

// The counter tells how many connections 1,000 posts in a row take.
void PostsInARow(benchmark::State& state) {
  const LocalHttpServer server([](const HttpRequest& request) { return HttpResponse{200, request.body}; });
  for (auto _ : state)
    for (int i = 0; i < 1000; ++i) Await(HttpClient().Send(HttpRequest::PostJson(server.Url(), "{}")));
  state.counters["connections"] = server.Connections();
}
BENCHMARK(PostsInARow)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
