#include "net/rest/url.h"

#include <gtest/gtest.h>

namespace zarn::Moxa::Network {
namespace {

TEST(Addresses, AreReadAsTheyWillBeUsed) {
  const struct {
    const char* url;
    Origin origin;
  } cases[] = {
      {"HTTPS://Example.com/a?b@c:1#d", {"https", "example.com", "443"}},
      {"http://user:word@host:81", {"http", "host", "81"}},
      {"http://127.0.0.1:80\\@other:81/", {"http", "other", "81"}},
      {"http://127.0.0.1#@other/", {"http", "127.0.0.1", "80"}},
      {"wss://[::1]/socket", {"wss", "[::1]", "443"}},
      {"ws://a:4", {"ws", "a", "4"}},
      {"http://a b/", {}},
      {"no address", {}},
  };
  for (const auto& [url, origin] : cases) {
    const Origin read = Origin::Of(url);
    EXPECT_EQ(read, origin) << url << " is read as " << read.scheme << " " << read.host << " " << read.port;
  }
  EXPECT_EQ(TargetOf("ws://host?a b"), "/?a%20b");
  EXPECT_EQ(Origin::Of("wss://host:444/").Authority() + Origin::Of("ws://host:80/").Authority(), "host:444host");
}

TEST(Addresses, ArePrivateByTlsOrOnThisMachine) {
  for (const char* url : {"https://far", "wss://far", "http://localhost:8", "ws://127.1.2.3", "http://[::1]:8"}) {
    EXPECT_TRUE(Origin::Of(url).IsPrivate()) << url;
  }
  for (const char* url : {"http://far", "ws://far", "http://127.0.0.1.far", "http://127.0.0.1.5", "http://localhost.far",
                          "http://localhost@far", "", "localhost"}) {
    EXPECT_FALSE(Origin::Of(url).IsPrivate()) << url;
  }
}

}  // namespace
}  // namespace zarn::Moxa::Network
