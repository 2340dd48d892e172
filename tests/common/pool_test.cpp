// Pools of used objects, and the releaser.
#include "base/properties/properties_builder.h"
#include "base/text/bytes.h"
#include "common/loading/object_pool.h"
#include "common/loading/releaser.h"
#include "common/pool/object_pool.h"
#include "tests/support/errors.h"

namespace common {
namespace {

using base::Host;
using base::MakeRef;
using base::Ref;
using base::Value;

// Counts the calls of the pool's two callbacks, so that the test can see when each object was
// reset or released.
struct Record : base::Counted {
  int resets = 0, releases = 0;
};
struct Derived : Record {};

TEST(Pool, HandsOutTheObjectReturnedLastAfterAReset) {
  pool::ObjectPool pools;
  // A type has to be registered by InitPool before the pool hands out objects of it.
  EXPECT_FALSE(pools.GetObj<Record>());
  pools.InitPool<Record>(
      {.reset = [](Record& r) { ++r.resets; }, .release = [](Record& r) { ++r.releases; }});
  // Registering a type again leaves the first callbacks in force: resets are still counted below.
  pools.InitPool<Record>();
  const auto a = pools.GetObj<Record>(), b = pools.GetObj<Record>();
  EXPECT_EQ(a->resets, 0);
  EXPECT_TRUE(pools.ReturnObj(a));
  EXPECT_TRUE(pools.ReturnObj(b));
  // A derived type does not fall back to the pool of its base; without one of its own the object
  // is refused.
  EXPECT_FALSE(pools.ReturnObj(MakeRef<Derived>()));
  EXPECT_EQ(pools.GetObj<Record>(), b);
  // A fresh object is not reset, as a shows above. One return and one further handing out bring b
  // to two resets.
  EXPECT_EQ(b->resets, 2);
  pools.CleanPool();
  EXPECT_EQ(pools.objNum<Record>(), 0);
  // Cleaning releases what lies in the pool, which is a; b is in use again and stays untouched.
  EXPECT_EQ(a->releases, 1);
  EXPECT_EQ(b->releases, 0);
}

struct Picture : Host {
  static const base::PropertyTable& Properties() {
    static const base::PropertyTable table = base::PropertyTable::Of<Picture>("picture")
                                                 .Number<&Picture::alpha>("alpha")
                                                 .Number<&Picture::x>("x");
    return table;
  }
  const base::PropertyTable& properties() const override { return Properties(); }
  double alpha = 1, x = 0;
  // Stands outside the property table; the releaser reaches it only through the function
  // registered for this class.
  Value held;
  bool disposed = false;
};

TEST(Pool, ObjectsOfNamedClassesComeBackAsNew) {
  loading::ObjectPool::Classes classes;
  classes.Add<Picture>("lib.Hero", [](auto arguments) {
    const auto picture = MakeRef<Picture>();
    picture->x = arguments.empty() ? 0 : arguments[0].toNumber();
    return picture;
  });
  loading::ObjectPool pool(classes);
  const Value arguments[] = {5};
  const auto hero = pool.GetClassObj("lib.Hero", arguments);
  EXPECT_EQ(hero.as<Picture>()->x, 5);
  hero.as<Picture>()->alpha = 0.5;
  pool.ReturnObject(hero);
  // Returned twice, the object must still lie in the pool once; otherwise the next two requests
  // would give one object to two users.
  pool.ReturnObject(hero);
  EXPECT_EQ(pool.GetClassObj("lib.Hero"), hero);
  EXPECT_NE(pool.GetClassObj("lib.Hero"), hero);
  // The same object comes back with the values of a new one, not with the 0.5 and 5 it carried
  // when returned.
  EXPECT_EQ(hero.as<Picture>()->alpha, 1);
  EXPECT_EQ(hero.as<Picture>()->x, 0);
  EXPECT_FALSE(pool.GetClassObj("lib.Nobody"));
}

TEST(Releaser, EmptiesATreeForAllWhoHoldIt) {
  // The function disposes of the object itself and gives back what it held, which the releaser
  // then goes through in turn. That is how inner is reached by way of outer.
  loading::Releaser::Add<Picture>([](Picture& picture) {
    picture.disposed = true;
    return std::exchange(picture.held, {});
  });
  const auto bytes = MakeRef<base::Bytes>("abc");
  const auto inner = MakeRef<Picture>(), outer = MakeRef<Picture>(), spared = MakeRef<Picture>();
  outer->held = Value::List({inner});
  Value list = Value::List({bytes, outer, 5, "text", nullptr});
  // The list contains itself, so the releaser must cope with a circle.
  list.Push(list);
  const Value record = Value::Record({{"0", spared}, {"a", list}});
  loading::Releaser::ReleaseData(record);
  EXPECT_EQ(record.size() + list.size() + bytes->size(), 0u);
  EXPECT_TRUE(outer->disposed && inner->disposed);
  // The object under the key "0" is spared, though the record that held it is emptied.
  EXPECT_FALSE(spared->disposed);
}

TEST(Releaser, EndsAtItsDepth) {
  const auto bytes = MakeRef<base::Bytes>("abc");
  loading::Releaser::ReleaseData(Value::List({bytes}), 1);
  EXPECT_EQ(bytes->size(), 3u);
  Value deep = bytes;
  // The bytes end up beneath 9999 lists, counting the one added in the call, and the default depth
  // does not reach them. With a depth of 1 even a single list is enough to shield them.
  for (int i = 0; i < 9998; ++i) deep = Value::List({deep});
  loading::Releaser::ReleaseData(Value::List({deep}));
  EXPECT_EQ(bytes->size(), 3u);
}

}  // namespace
}  // namespace common
