import type { Pool } from 'pg'
import { objectIdAt } from '../../src/database/schema/objectId'

/**
 * Who writes. The owner of a record follows from its collection and its writer, never from its content, so no
 * restaurant can write into another's records. Each owner has a counter that numbers its units.
 */
export interface Scope {
  restaurant_id: string
  /** The group of restaurants that share their staff. */
  hq_id: string
}

const everyone = 'everyone'
const ofRestaurant = (id: string) => `restaurant/${id}`
const ofGroup = (id: string) => `group/${id}`

const sharedInGroup = ['role_permission', 'restaurant_user', 'staff_attendance']
const sharedByAll = ['payment_config']

export function ownerOf(type: string, { restaurant_id, hq_id }: Scope): string {
  if (sharedByAll.includes(type)) return everyone
  return sharedInGroup.includes(type) ? ofGroup(hq_id) : ofRestaurant(restaurant_id)
}

/** A record as the table holds it. */
export interface StoredRow {
  owner: string
  type: string
  id: string
  number: number
  device: string
  body: object | null
}

export const keyOf = (owner: string, { type, id }: { type: string; id: string }) => `${owner}/${type}/${id}`

export const ownersFor = ({ restaurant_id, hq_id }: Scope) => [ofRestaurant(restaurant_id), ofGroup(hq_id), everyone]

export const syncTables = `
  -- Several processes may start at the same moment; all of them are one service.
  select pg_advisory_xact_lock(hashtext('sync'));

  create table if not exists sync_service (id text not null default gen_random_uuid());
  insert into sync_service select from (values (1)) as one where not exists (select from sync_service);

  create table if not exists sync_counters (owner text primary key, number bigint not null);

  -- When each run of the service began, and how far the units of each owner went by then.
  create table if not exists sync_runs (
    owner text not null, began bigint not null, number bigint not null, primary key (owner, began)
  );
  -- In this run it was made up for that an old copy of the data had been put back.
  alter table sync_runs add column if not exists made_up boolean;
  drop table if exists sync_starts;

  -- A deleted record stays without its body, so that devices hear of it.
  create table if not exists sync_records (
    owner text not null, type text not null, id text not null,
    number bigint not null, device text not null, body json,
    primary key (owner, type, id)
  );
  create index if not exists sync_records_number on sync_records (owner, number);
  create index if not exists sync_records_order on sync_records (owner, type, (body->>'order_id'))
    where type in ('order_detail', 'order_billing');
  create index if not exists sync_records_status on sync_records (owner, type, (body->>'order_status'))
    where type = 'order_detail';
  create index if not exists sync_records_finished on sync_records (owner, type, (body->>'finished_at'))
    where type = 'order_detail';
  create index if not exists sync_records_overpaid on sync_records (owner, id)
    where type = 'order_billing' and (body->>'balance')::float8 < 0;
  create index if not exists sync_records_refunded on sync_records (owner, id)
    where type = 'order_billing' and body->'given_back'->0 is not null;
  create index if not exists sync_records_shift on sync_records (owner, type, (body->>'open_cashier_epoch'))
    where type = 'cash_mgt_entry';
  create index if not exists sync_records_cash on sync_records (owner, type, (body->>'txn_id'))
    where type = 'cash_mgt_entry';
  create index if not exists sync_records_clocked on sync_records (owner, type, (body->>'clock_out'))
    where type = 'staff_attendance';
  create index if not exists sync_records_staff on sync_records (owner, type, (body->>'user_id'))
    where type = 'staff_attendance';
  create index if not exists sync_records_platform on sync_records (owner, type, (body->>'op_no'))
    where type = 'order_detail' and body->>'op_no' <> '';

  create table if not exists sync_units (
    owner text not null, number bigint not null, id text not null, device text not null, changes json not null,
    primary key (owner, number)
  );
  drop index if exists sync_units_id;
  create unique index if not exists sync_units_of_device on sync_units (id, device, owner);`

/** So many of an owner's units are kept. A device that is further behind than that fetches everything anew. */
export const remembered = 100_000

/**
 * Deletes old units: heartbeats alone add thousands a day. Each device's latest thousand stay, because a device that
 * went offline before it heard that they had arrived sends them again, and they must not count twice. Carts that a page
 * left behind when it ended go once they are too old for any device that starts.
 */
export async function cleanUp(pool: Pool): Promise<void> {
  await pool.query(`delete from sync_records where type = 'oc' and id < $1`, [objectIdAt(Date.now() - 2 * 86_400_000)])
  await pool.query(
    `delete from sync_units using (
       select owner, number, row_number() over (partition by owner, device order by number desc) as age from sync_units
     ) as aged, sync_counters
     where sync_units.owner = aged.owner and sync_units.number = aged.number and sync_counters.owner = aged.owner
       and aged.age > 1000 and aged.number < sync_counters.number - $1`,
    [remembered],
  )
  await pool.query(
    `delete from sync_records using sync_counters
     where sync_records.owner = sync_counters.owner and body is null
       and sync_records.number < sync_counters.number - $1`,
    [remembered],
  )
}
